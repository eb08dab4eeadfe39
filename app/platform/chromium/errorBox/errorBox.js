const { title, text } = await errorBox.read()
document.title = document.querySelector('h1').textContent = title
document.querySelector('pre').textContent = text
const button = document.querySelector('button')
button.onclick = errorBox.close
button.focus()
addEventListener('keydown', event => event.key === 'Escape' && errorBox.close())
