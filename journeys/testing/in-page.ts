// biome-ignore-all lint/performance/useDomNodeTextContent: a journey reads what is drawn, not what is in the tree
// These run inside pages. They travel as text, so each stands by itself.

/** The words of what is drawn and matches, or the value of one attribute of it. */
export function readDrawn(selector: string, attribute: string | null): string[] {
  return [...document.querySelectorAll<HTMLElement>(selector)]
    .filter((element) => element.checkVisibility() || getComputedStyle(element).display === 'contents')
    .map((element) => {
      if (attribute) return element.getAttribute(attribute) ?? ''
      if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) return element.value
      return element.innerText.replace(/\s+/g, ' ').trim()
    })
}

/** The middle of the control with that name, once it stands still and nothing covers it. */
export async function findControl(name: string): Promise<{ x: number; y: number } | null> {
  const namesOf = (control: HTMLElement) => [
    control.ariaLabel,
    control.title,
    (control as HTMLInputElement).labels?.[0]?.innerText,
    ...control.innerText.split('\n'),
  ]
  const controls = 'a, button, input, textarea, summary, iframe, [role^=menuitem]'
  // A table's cells can be pressed too. What lies in them comes first.
  const control = [controls, '[data-orvek-cell-col]']
    .flatMap((selector) => [...document.querySelectorAll<HTMLElement>(selector)])
    .filter((element) => element.checkVisibility() && !element.matches(':disabled, [aria-disabled=true]'))
    .find((element) => namesOf(element).some((words) => words?.trim() === name))
  if (!control) return null

  const middle = () => {
    const { x, y, width, height } = control.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  }
  const isInReach = ({ x, y }: { x: number; y: number }) => control.contains(document.elementFromPoint(x, y))
  if (!isInReach(middle())) control.scrollIntoView({ block: 'center' })
  const before = middle()
  await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)))
  const point = middle()
  return point.x === before.x && point.y === before.y && isInReach(point) ? point : null
}

/** The name of the control that keys would go to. */
export function focusedControl(): string | null {
  const control = document.activeElement
  if (!document.hasFocus() || !(control instanceof HTMLElement)) return null
  if (control === document.body) return ''
  const label = (control as HTMLInputElement).labels?.[0] ?? control
  return control.ariaLabel ?? label.innerText.trim().replace(/\s+/g, ' ')
}
