// The stored appearance, for the first paint; the theme store keeps it current from then on.
{
  const stored = localStorage.getItem('appearance')
  const dark = stored === 'dark' || (stored !== 'light' && matchMedia('(prefers-color-scheme: dark)').matches)
  document.body.dataset.darkMode = String(dark)
  document.documentElement.dataset.colorScheme = dark ? 'dark' : 'light'
}
