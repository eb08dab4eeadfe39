import type * as P from '#protocol'
import { isInstanceOf } from '../util/classes.ts'
import { Account } from './account/account.ts'
import { Group } from './group/group.ts'

/** An owner of created entities. */
export type Owner = Account | Group

export const isAccount = (value: unknown): value is Account => isInstanceOf(value, Account)
export const isGroup = (value: unknown): value is Group => isInstanceOf(value, Group)

export const creatorOf = (owner: Owner): P.Auth.Creator => owner.toCreator()
