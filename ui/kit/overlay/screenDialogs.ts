import type { Component } from 'vue'
import { LocatedError } from '#client/util/errors.ts'

/** Dialogs that the kit opens and the screens draw. Each is fetched when it first opens. */
type ScreenDialogs = Record<'profileCard' | 'groupInvitation', () => Promise<{ default: Component }>>

let dialogs: ScreenDialogs | undefined

/** Whoever starts the page hands them over. */
export function provideScreenDialogs(given: ScreenDialogs) {
  dialogs = given
}

export async function fetchScreenDialog(name: keyof ScreenDialogs): Promise<Component> {
  if (!dialogs) throw new LocatedError('fetchScreenDialog', 'There are no dialogs yet.')
  return (await dialogs[name]()).default
}
