/** Sends data to a reporting service. Ignores errors. */
export function report(address: string, facts: object) {
  fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(facts),
    credentials: 'omit',
    keepalive: true,
  }).catch(() => {})
}
