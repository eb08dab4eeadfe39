import { useAuthStore } from '../stores/auth.ts'
import { LocatedError } from '../util/errors.ts'
import { type QualifiedRequester, RequesterStorage } from './requesterStorage.ts'

/** Who is signed in; every authenticated call takes its requester from here. */
export function getRequester(): QualifiedRequester {
  const { requester } = useAuthStore()
  if (!requester) throw new LocatedError('getRequester', 'Requester is null.')
  RequesterStorage.assertIsQualifiedRequester(requester)
  return requester
}
