import './fieldLook.css'

/** How a text field looks that is edited in place. */
export type Alignment = 'left' | 'center' | 'right'
export type FieldFontSize = 'small' | 'medium' | 'large' | 'xLarge' | 'xxLarge'

interface Look {
  variant?: 'default' | 'masked'
  alignment?: Alignment
  color?: 'dark' | 'light'
  fontSize?: FieldFontSize
  fontWeight?: 'normal' | 'bold'
}

/** Framed fields all look the same: only a masked one takes on the look of the text it replaces. */
export function lookClasses(block: 'text-input' | 'text-area', look: Look) {
  const { variant = 'default', alignment = 'left', color, fontSize = 'medium', fontWeight = 'normal' } = look
  if (variant === 'default') return []
  return [
    `${block}--${variant}`,
    alignment !== 'left' && `${block}--al-${alignment}`,
    color && `${block}--c-${color}`,
    fontSize !== 'medium' && `${block}--fs-${fontSize}`,
    fontWeight !== 'normal' && `${block}--fw-${fontWeight}`,
  ]
}
