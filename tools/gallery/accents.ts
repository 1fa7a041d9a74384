/** Accents to try the pieces with, by their hue. */
const HUES: Readonly<Record<string, number>> = { pink: 333, green: 150, orange: 20 }

export const ACCENT_IDS = Object.keys(HUES)

export function applyAccent(element: HTMLElement, id: string): void {
  const hue = HUES[id]
  if (hue === undefined) return
  const shades = {
    primary: '72% 32%',
    'primary-foreground': '0% 100%',
    'primary-ink': '72% 28%',
    'dark-primary': '72% 68%',
    'dark-primary-foreground': '40% 10%',
    'dark-primary-ink': '72% 76%',
  }
  element.dataset.orvekAccent = id
  for (const [name, shade] of Object.entries(shades))
    element.style.setProperty(`--orvek-accent-${name}`, `${hue} ${shade}`)
}
