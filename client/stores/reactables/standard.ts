import * as P from '#protocol'

/** The emoji sets that all users have, in the order of the emoji picker's tabs. */
export const STANDARD_REACTABLES = [
  { icon: 'face-smile', id: new P.Id.ReactablesId(2) },
  { icon: 'person', id: new P.Id.ReactablesId(5) },
  { icon: 'tree', id: new P.Id.ReactablesId(6) },
  { icon: 'apple-whole', id: new P.Id.ReactablesId(7) },
  { icon: 'tennis-ball', id: new P.Id.ReactablesId(8) },
  { icon: 'car-side', id: new P.Id.ReactablesId(9) },
  { icon: 'lightbulb', id: new P.Id.ReactablesId(4) },
  { icon: 'heart', id: new P.Id.ReactablesId(3) },
  { icon: 'flag-checkered', id: new P.Id.ReactablesId(10) },
]
export const STANDARD_REACTABLES_IDS = STANDARD_REACTABLES.map(({ id }) => id)
