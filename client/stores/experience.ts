import { defineStore } from 'pinia'
import { computed } from 'vue'
import * as P from '#protocol'
import { COVER_SIZES, PROFILE_PICTURE_SIZES } from '../images.ts'
import { assertIsQualifiedExperience, Experience } from '../model/creatables/experience.ts'
import { assertIsQualifiedExperienceList, ExperienceList } from '../model/creatables/experienceList.ts'
import { creatorOf, type Owner } from '../model/owner.ts'
import { imageLoader } from '../requests/imageLoader.ts'
import { getRequester } from '../identity/requester.ts'
import { type AnyId, idValue } from '../util/ids.ts'
import { filterMap } from '../util/lists.ts'
import { useAccountStore } from './account.ts'
import { creatableRequest, entityRequests, entityStore, requireIdAndChange } from './entityStore.ts'
import { descriptionOf } from '../requests/description.ts'
import { read } from '../requests/retry.ts'
import { pendingPictureUploads } from './pictureUploads.ts'
import { useRouteStore } from './route.ts'
import { registerReset } from './resetStores.ts'

interface NewExperience {
  accentColor?: P.Rgb.Color
  caption?: string
  cover?: P.Common.Uuid
  credits?: P.Product.Credits
  description?: string
  minAge?: number
  name: string
  picture?: P.Common.Uuid
  playerCount?: P.Variant.PlayerCount
  visibility: P.Common.Visibility
}

const toRecord = (owner: Owner, { accentColor, caption, description, minAge, name, ...fields }: NewExperience) =>
  new P.Creation.Creation({
    ...fields,
    ageRange: minAge === undefined ? undefined : new P.Product.AgeRange({ min: new P.Product.MinAge(minAge) }),
    caption: caption === undefined ? undefined : new P.TorvelRuntime.TorvelString(caption),
    coverColor: accentColor,
    creator: creatorOf(owner),
    description: descriptionOf(description),
    name: new P.Common.Name(name),
    state: P.Common.State.Active(),
  })

export const useExperienceStore = defineStore('experience', () => {
  const { map: experiences, ops } = entityStore('Experience', {
    check: assertIsQualifiedExperience,
    model: Experience,
    create: 'store',
  })
  const lists = entityStore('ExperienceList', {
    check: assertIsQualifiedExperienceList,
    model: ExperienceList,
    create: 'store',
  })
  const activeExperienceId = computed<number | null>(() => useRouteStore().getExperienceId())

  const requests = entityRequests('Experiences', {
    ask: boundary => read(P.CreationGetCreations, creatableRequest(boundary)),
    get: ops.getExperience,
    set: ops.setExperience,
    badRecord: 'stop',
  })
  /** Sends no request without IDs, since the server would return the experiences of all users. */
  async function requestMyExperiences(): Promise<Experience[]> {
    const ids = useAccountStore().activeAccount?.creatables.experienceIds
    return ids?.size ? requests.requestExperiences(ids) : []
  }
  /** Requests the experiences of all users, which is what the server returns for an empty list of IDs. */
  const requestPublicExperiences = (): Promise<Experience[]> => requests.requestExperiences([])

  async function send(id: AnyId, change: P.Creation.CreationChange, location: string) {
    const creationId = new P.Id.CreationId(idValue(id))
    const input = new P.Creation.ChangeCreationInput({ change, creationId, requester: getRequester() })
    const changed = requireIdAndChange(await P.CreationChangeCreation(input), 'creationId', location)
    ops.applyExperienceChange(changed.id, changed.change)
    return changed.id.value
  }
  async function changeExperience(id: AnyId, change: P.Creation.CreationChange): Promise<void> {
    await send(id, change, 'Creation/updateCreation')
  }
  const createExperience = (owner: Owner, fields: NewExperience): Promise<number> =>
    send(0, P.Creation.CreationChange.Create(toRecord(owner, fields)), 'Creation/createCreation')

  function loadExperienceImages({ cover, profilePicture }: Experience): void {
    if (profilePicture.hasProfilePicture())
      imageLoader.loadImage(PROFILE_PICTURE_SIZES.map(size => profilePicture.getSource(size)))
    if (cover.hasCover()) imageLoader.loadImage(filterMap(COVER_SIZES, size => cover.getSource(size)))
  }
  const pictures = pendingPictureUploads(ops.getExperience, {
    onCoverUpload: (uuid, id) => changeExperience(id, P.Creation.CreationChange.Cover(uuid)),
    onProfilePictureUpload: (uuid, id) => changeExperience(id, P.Creation.CreationChange.Picture(uuid)),
  })

  function $reset() {
    experiences.clear()
    lists.map.clear()
  }
  return {
    experiences,
    experienceLists: lists.map,
    activeExperienceId,
    ...ops,
    ...lists.ops,
    ...requests,
    requestMyExperiences,
    requestPublicExperiences,
    changeExperience,
    createExperience,
    loadExperienceImages,
    ...pictures,
    $reset,
  }
})

registerReset('newSession', useExperienceStore)
