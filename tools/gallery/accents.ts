import { ACCENT_PRESETS, accentStyle } from '@quendal/design-system/accents'

export const ACCENT_IDS = ACCENT_PRESETS.map(({ id }) => id)

export function applyAccent(element: HTMLElement, id: string): void {
  const { 'data-orvek-accent': accent, style = {} } = accentStyle({ id })
  if (accent) element.dataset.orvekAccent = accent
  for (const [name, shade] of Object.entries(style)) element.style.setProperty(name, String(shade))
}
