import { defineStore } from 'pinia'
import { computed } from 'vue'
import * as P from '#protocol'
import { assertIsQualifiedExperience, Experience } from '../model/creatables/experience.ts'
import { assertIsQualifiedExperienceList, ExperienceList } from '../model/creatables/experienceList.ts'
import type { Owner } from '../model/owner.ts'
import { getRequester } from '../session/requester.ts'
import { unbuilt } from '../unbuilt.ts'
import type { AnyId } from '../util/ids.ts'
import { entityRequests, entityStore } from './core.ts'
import type { PictureUploads } from './pictureUploads.ts'
import { useRouteStore } from './route.ts'

export interface NewExperience {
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
    ask: boundary => P.CreationGetCreations(new P.Auth.CreatableRequest({ boundary, requester: getRequester() })),
    get: ops.getExperience,
    set: ops.setExperience,
    badRecord: 'stop',
  })
  const requestMyExperiences: () => Promise<Experience[]> = unbuilt
  /** Those of everybody: what a request without ids is answered with. */
  const requestPublicExperiences = (): Promise<Experience[]> => requests.requestExperiences([])
  const changeExperience: (id: AnyId, change: P.Creation.CreationChange) => Promise<void> = unbuilt
  const createExperience: (owner: Owner, fields: NewExperience) => Promise<number> = unbuilt
  const loadExperienceImages: (experience: Experience) => void = unbuilt
  const updateCover: PictureUploads['updateCover'] = unbuilt
  const updateProfilePicture: PictureUploads['updateProfilePicture'] = unbuilt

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
    updateCover,
    updateProfilePicture,
    $reset,
  }
})
