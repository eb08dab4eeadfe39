import { unbuilt } from '../unbuilt.ts'

/** What the status file says about one host. */
export interface StatusEntry {
  status: 'success' | 'warning'
  heading: string
  body: string
}

export const fetchServiceStatus: () => Promise<StatusEntry> = unbuilt
