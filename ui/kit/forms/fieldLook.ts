/** How a text field looks that is edited in place. */
export type Alignment = 'left' | 'center' | 'right'
export type FieldFontSize = 'small' | 'medium' | 'large' | 'xLarge' | 'xxLarge'
