type Extra = string | string[] | Record<string, boolean>

/** Returns the classes of an icon by its name. For icons of another set, `icon` contains the classes themselves. */
export function iconClass(icon: string, extra: Extra = []) {
  const more =
    typeof extra === 'string' ? [extra] : Array.isArray(extra) ? extra : Object.keys(extra).filter(name => extra[name])
  return [icon.startsWith('fa-') ? icon : `fa-solid fa-${icon}`, ...more].join(' ')
}
