import * as P from '#protocol'
import { storeDevice } from '../identity/device.ts'
import { currentDevice, requester as signedIn } from '../identity/requester.ts'
import { useAccountStore } from '../stores/account.ts'
import { useCommerceStore } from '../stores/commerce.ts'
// Imported only for its listeners.
import '../stores/creatables.ts'
import { useDeviceStore } from '../stores/device.ts'
import { useEventStore } from '../stores/event.ts'
import { useFeaturesStore } from '../stores/features.ts'
import { useGroupStore } from '../stores/group.ts'
import { useNotificationStore } from '../stores/notification.ts'
import { useReactablesStore } from '../stores/reactables.ts'
import { logError, logWarning } from '../util/errors.ts'
import { idValue } from '../util/ids.ts'
import { ping } from './heartbeat.ts'

/** Logs an event of the boot stream and passes it to its store. Never throws. */
export function routeBootEvent(event: P.Aggregate.BootEvent, requester: P.Auth.Requester) {
  console.log(`Routing event: ${event.is}`)
  try {
    useEventStore().storeEvent(toBeLogged(event))
    route(event, requester)
  } catch (error) {
    logWarning(error)
  }
}

/**
 * Returns the event to log. Empties a baseline, which contains all data, including credentials, and is sent again after
 * every reconnect.
 */
function toBeLogged(event: P.Aggregate.BootEvent) {
  return event.IsOfKind('Baseline') ? P.Aggregate.BootEvent.Baseline(new P.Aggregate.Baseline()) : event
}

function route(event: P.Aggregate.BootEvent, requester: P.Auth.Requester) {
  const accounts = useAccountStore()
  event.Match<void>({
    Baseline: applyBaseline,
    Account: accounts.applyAccountEvent,
    Email({ change, emailId }) {
      if (!change || !emailId || emailId.value !== requester.identity?.emailId?.value) return
      accounts.applyEmailChange(emailId, change).catch(logWarning)
      if (!change.IsOfKind('AccountIds')) useDeviceStore().refresh().catch(logWarning)
    },
    Group: event => useGroupStore().applyGroupChange(event),
    Profile({ accountId, change }) {
      if (accountId && change) accounts.applyProfileChange(accountId, change)
    },
    Notification({ accountId, notification }) {
      logged(() => useNotificationStore().setNotification(accountId, notification, true))
    },
    Instance() {},
  })
}

/** Fills the stores with all of the server's data about the signed-in user. */
export function applyBaseline(baseline: P.Aggregate.Baseline) {
  const { accountMap, device, users } = baseline
  if (!signedIn.value || !accountMap?.has(signedIn.value.identity.accountId)) return
  ping().catch(logError)

  const accounts = useAccountStore()
  for (const account of accountMap.values()) {
    const user = users?.values.find(({ id }) => id && account.userId && idValue(id) === idValue(account.userId))
    accounts.setAccount(account, user ?? null)
  }
  accounts.retainAccounts(accountMap.keys())
  useCommerceStore().refresh().catch(logError)
  useDeviceStore().refresh().catch(logError)
  if (device) {
    storeDevice(device).catch(logError)
    currentDevice.value = device
  }
  const reactables = useReactablesStore()
  each(baseline.emojis?.values, reactables.setEmoji)
  for (const group of baseline.groups?.values ?? []) useGroupStore().setGroup(group)
  const features = useFeaturesStore()
  for (const feature of baseline.features?.values ?? []) features.setFeature(feature)
  if (baseline.myFeatures) features.setMyFeatures(baseline.myFeatures)
  features.restoreSwitchedFeatures()
  if (baseline.profiles) accounts.setProfiles(baseline.profiles)
  if (baseline.online) accounts.replaceOnlineAccounts(baseline.online)
  each(baseline.reactables?.values, reactables.setReactables)
  for (const [accountId, unread] of baseline.unreadNotifications ?? [])
    useNotificationStore().replaceUnread(accountId, unread.values)
  reactables.ensureStandardLibrary().catch(logError)
}

function logged(act: () => unknown) {
  try {
    act()
  } catch (error) {
    logError(error)
  }
}

/** Stores all records, and logs the errors of invalid ones. */
function each<T>(records: Iterable<T> | undefined, store: (record: T) => unknown) {
  for (const record of records ?? []) logged(() => store(record))
}
