import * as P from '#protocol'
import { Group } from '../model/group/group.ts'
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

/** Describes an event for the user. Requests unknown names from the server, but not the group of the event. */
export async function describeEvent(event: P.Aggregate.BootEvent): Promise<EventDescription> {
  return event.Match<Described>({
    Account: ({ change, accountId }) =>
      change && accountId ? describeAccountChange(change, accountId) : LACKING_DATA_DESCRIPTION,
    Profile: ({ change, accountId }) =>
      change && accountId ? describeProfileChange(change, accountId) : LACKING_DATA_DESCRIPTION,
    Group: ({ change, groupId }) => {
      if (!change || !groupId) return LACKING_DATA_DESCRIPTION
      const group = useGroupStore().getGroup(groupId)
      return group ? describeGroupChange(change, group) : describeChangeInLeftGroup(change, groupId)
    },
    Baseline: () => describe('Baseline', 'Baseline event received.'),
    Email: () => describe('EmailEvent', 'An email event was received.'),
    Instance: undescribed,
    Notification: undescribed,
  })
}

/** Describes a change in a group that the user has left. Its name is known, but not its roles, and it has no pages. */
async function describeChangeInLeftGroup(change: P.Group.GroupChange, id: P.Id.GroupId): Promise<EventDescription> {
  if (!useGroupStore().getGroupProfile(id))
    return describe('Error', 'Could not retrieve the group needed for this event.')
  const group = new Group(Object.assign(new P.Group.Group(), { id, profile: new P.Group.Profile() }))
  const { heading, body } = await describeGroupChange(change, group)
  return { heading, body }
}
