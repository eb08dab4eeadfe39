import { capitalize, type Words } from '#client/util/text.ts'

const REGULAR =
  'accept audit block cancel clear close copy create deactivate decline delete draw dislike edit favorite filter invite leave like paste pin play publish redo report save search select send share sort submit tag toggle transfer unblock unfavorite unselect upload undo unpin'

const verb = (simple: string) => ({ simple, item: `${simple} {item}` })

/** Verbs, alone and with an object. */
export const actions = {
  ...(Object.fromEntries(REGULAR.split(' ').map(word => [word, verb(capitalize(word))])) as Record<
    Words<typeof REGULAR>,
    ReturnType<typeof verb>
  >),
  add: { ...verb('Add'), to: 'Add {item} to {destination}' },
  bringForward: { item: 'Bring {item} Forward', simple: 'Bring Forward' },
  bringToFront: { item: 'Bring {item} to Front', simple: 'Bring to Front' },
  chat: { simple: 'Chat' },
  collapse: { ...verb('Collapse'), all: 'Collapse All' },
  expand: { ...verb('Expand'), all: 'Expand All' },
  interact: { item: 'Interact with {item}', simple: 'Interact' },
  markAsRead: { simple: 'Mark as Read' },
  message: { simple: 'Message' },
  move: { ...verb('Move'), to: 'Move {item} to {destination}' },
  purchase: { item: 'Buy {item}', simple: 'Buy Now' },
  react: { item: 'React to {item}', simple: 'React' },
  remove: { ...verb('Remove'), from: 'Remove {item} from {collection}' },
  sendBackward: { item: 'Send {item} Backward', simple: 'Send Backward' },
  sendToBack: { item: 'Send {item} to Back', simple: 'Send to Back' },
  view: { ...verb('View'), all: 'View All', as: 'View as {item}' },
  zoom: { in: 'Zoom In', out: 'Zoom Out', simple: 'Zoom' },
}
