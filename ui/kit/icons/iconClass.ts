type Extra = string | string[] | Record<string, boolean>

/** The classes of an icon, given its name or, from another set of the font, its own classes. */
export function iconClass(icon: string, extra: Extra = []) {
  const more =
    typeof extra === 'string' ? [extra] : Array.isArray(extra) ? extra : Object.keys(extra).filter(name => extra[name])
  return [icon.startsWith('fa-') ? icon : `fa-solid fa-${icon}`, ...more].join(' ')
}
