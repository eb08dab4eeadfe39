import { unbuilt } from '../../unbuilt.ts'

type Press = Pick<KeyboardEvent, 'key' | 'altKey' | 'ctrlKey' | 'metaKey' | 'target' | 'defaultPrevented'>

/** Whether a key starts a message. Not while another field has the focus, or a dialog is open. */
export const startsMessage: (press: Press) => boolean = unbuilt

/** Keeps what is typed before the composer has the focus. */
export const useTypedKeys: () => void = unbuilt
