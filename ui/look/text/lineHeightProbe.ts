const AWAY = 'position:absolute;top:-9999px;left:-9999px;visibility:hidden'
const PLAIN = 'margin:0;padding:0;border:0;white-space:nowrap'

const probes: { block?: HTMLElement; bullet?: HTMLElement } = {}

function createProbe(isBulletItem: boolean) {
  const probe = document.createElement(isBulletItem ? 'li' : 'div')
  const outer = isBulletItem ? document.createElement('ul') : probe
  outer.style.cssText = `${AWAY};${PLAIN};list-style:disc`
  outer.ariaHidden = 'true'
  if (outer !== probe) {
    probe.style.cssText = PLAIN
    outer.append(probe)
  }
  probe.textContent = 'Mg'
  document.body.append(outer)
  return probe
}

/** Returns the height that the browser gives a line in this font, in pixels. */
export function measureLineHeight(font: string, lineHeight: string, isBulletItem: boolean) {
  const probe = (probes[isBulletItem ? 'bullet' : 'block'] ??= createProbe(isBulletItem))
  probe.style.font = font
  probe.style.lineHeight = lineHeight
  return probe.getBoundingClientRect().height
}
