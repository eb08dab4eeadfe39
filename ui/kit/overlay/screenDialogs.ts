import type { Component } from 'vue'
import { LocatedError } from '#client/util/errors.ts'

/** Dialogs that the kit opens, but the screens implement. Each is loaded when it first opens. */
type ScreenDialogs = Record<'profileCard' | 'groupInvitation', () => Promise<{ default: Component }>>

let dialogs: ScreenDialogs | undefined

/** Must be called when the page starts. */
export function provideScreenDialogs(given: ScreenDialogs) {
  dialogs = given
}

export async function fetchScreenDialog(name: keyof ScreenDialogs): Promise<Component> {
  if (!dialogs) throw new LocatedError('fetchScreenDialog', 'The dialogs have not been created yet.')
  return (await dialogs[name]()).default
}
