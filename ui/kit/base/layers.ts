/**
 * IDs of the page's layers, from back to front. All floating elements are rendered into one of them, since they would
 * lose the accent colors outside the element `.app`.
 */
export const GUEST_LAYER_ID = 'layer--guest'
/** Frame for signed-in users. */
export const APP_LAYER_ID = 'layer--app'
/** Dialogs. */
export const DIALOG_LAYER_ID = 'layer--overlay'
/** Popovers, drawers, menus and open selects. */
export const OVERLAY_LAYER_ID = 'layer--popovers'
export const CONTEXT_MENU_LAYER_ID = 'layer--context-menu'
export const FLOATING_CARD_LAYER_ID = 'layer--floating-card'
export const SOFT_KEYBOARD_LAYER_ID = 'layer--soft-keyboard'
export const TOOLTIP_LAYER_ID = 'layer--tooltip'
export const DISCONNECTION_LAYER_ID = 'layer--disconnection'
