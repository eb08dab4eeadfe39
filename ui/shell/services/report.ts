/** Hands facts to a service of the deployment. What becomes of them is no concern of the page. */
export function report(address: string, facts: object) {
  fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(facts),
    credentials: 'omit',
    keepalive: true,
  }).catch(() => {})
}
