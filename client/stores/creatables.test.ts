import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import * as P from '#protocol'
import { useCreatablesStore } from './creatables.ts'
import { useExperienceStore } from './experience.ts'

const { CreatableEvent } = P.Creatable
const creator = P.Auth.Creator.AccountId(new P.Id.AccountId(1))
const creationListId = new P.Id.CreationListId(5)

it('passes an event to the store of its kind, and ignores incomplete and unsupported events', () => {
  setActivePinia(createPinia())
  const { applyCreatableEvent } = useCreatablesStore()
  const { experienceLists } = useExperienceStore()
  const create = P.Creation.CreationListChange.Create(new P.Creation.CreationList({ creator, id: creationListId }))
  const rename = P.Creation.CreationListChange.Name(new P.Common.Name('Mine'))
  const list = (fields: ConstructorParameters<typeof P.Creation.CreationListEvent>[0]) =>
    applyCreatableEvent(CreatableEvent.CreationList(new P.Creation.CreationListEvent(fields)))

  list({ creationListId, change: rename })
  list({ creationListId })
  list({ change: create })
  applyCreatableEvent(CreatableEvent.Notebook(new P.Notebook.NotebookEvent()))
  expect(experienceLists.size).toBe(0)
  list({ creationListId, change: create })
  list({ creationListId, change: rename })
  expect(experienceLists.get(5)?.name).toBe('Mine')
})
