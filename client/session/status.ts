import { shellBridge } from '../bridge.ts'
import { settings } from '../settings.ts'

/** Entry for one host in the status file. */
export interface StatusEntry {
  status: 'success' | 'warning'
  heading: string
  body: string
}

export async function fetchServiceStatus(): Promise<StatusEntry> {
  const file = (await shellBridge()?.getStatus()) as Record<string, StatusEntry> | null | undefined
  const entry = file?.[settings.webHost]
  if (!entry) throw new Error('Status could not be retrieved.')
  return entry
}
