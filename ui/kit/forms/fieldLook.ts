import './fieldLook.css'

/** How a field looks: framed, or masked to be edited in place. */
export interface FieldLook {
  variant?: 'default' | 'masked'
  alignment?: 'left' | 'center' | 'right'
  color?: 'dark' | 'light'
  fontSize?: 'small' | 'medium' | 'large' | 'xLarge' | 'xxLarge'
  fontWeight?: 'normal' | 'bold'
}

/** Framed fields all look the same: only a masked one takes on the look of the text it replaces. */
export function lookClasses(block: 'text-input' | 'text-area', look: FieldLook) {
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
