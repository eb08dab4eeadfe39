/** Build-time settings that differ between deployments. */
export const config = {
  /** Whether errors are reported to a service, which never receives tokens, passwords or messages. */
  UseErrorReporting: false,
  /** Whether a service records sessions. */
  UseSessionReplay: false,
  /** The page's content security policy must allow the hosts of these addresses. */
  errorReportingAddress: '',
  sessionReplayAddress: '',
  sessionReplayApp: '',
  contactAddress: 'https://www.mirevo.example/contact',
}
