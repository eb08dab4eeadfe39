import './fieldLook.css'

/** Appearance of a field. A masked field has no frame, and looks like the text that it edits in place. */
export interface FieldLook {
  variant?: 'default' | 'masked'
  alignment?: 'left' | 'center' | 'right'
  color?: 'dark' | 'light'
  fontSize?: 'small' | 'medium' | 'large' | 'xLarge' | 'xxLarge'
  fontWeight?: 'normal' | 'bold'
}

/** Returns the classes for the appearance of a masked field. All framed fields look the same. */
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
