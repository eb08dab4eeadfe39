/** What differs between deployments of the page, and is fixed when it is built. */
export const config = {
  /** Reports failures to a service. It never gets tokens, passwords or messages. */
  UseErrorReporting: false,
  /** Records sessions with a service. */
  UseSessionReplay: false,
  /** The page's content policy has to name the hosts of these. */
  errorReportingAddress: '',
  sessionReplayAddress: '',
  sessionReplayApp: '',
  contactAddress: 'https://www.mirevo.example/contact',
}
