import type * as P from '#protocol'
import { useGroupStore } from '../stores/group.ts'
import { describeAccountChange, describeProfileChange } from './account.ts'
import {
  type Described,
  describe,
  type EventDescription,
  LACKING_DATA_DESCRIPTION,
  undescribed,
} from './description.ts'
import { describeGroupChange } from './group.ts'

/** What happened, for people. Names that the page doesn't know yet are asked for, but not the group that it happened in. */
export async function describeEvent(event: P.Aggregate.BootEvent): Promise<EventDescription> {
  return event.Match<Described>({
    Account: ({ change, accountId }) =>
      change && accountId ? describeAccountChange(change, accountId) : LACKING_DATA_DESCRIPTION,
    Profile: ({ change, accountId }) =>
      change && accountId ? describeProfileChange(change, accountId) : LACKING_DATA_DESCRIPTION,
    Group: ({ change, groupId }) => {
      if (!change || !groupId) return LACKING_DATA_DESCRIPTION
      const group = useGroupStore().getGroup(groupId)
      return group
        ? describeGroupChange(change, group)
        : describe('Error', 'Could not retrieve the group needed for this event.')
    },
    Baseline: () => describe('Baseline', 'Baseline event received.'),
    Email: () => describe('EmailEvent', 'An email event was received.'),
    Instance: undescribed,
    Notification: undescribed,
  })
}
