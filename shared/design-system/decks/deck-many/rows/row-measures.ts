// What of a row is cut off, and whether all rows need their answers in columns.

export interface RowOverflow {
  readonly title: boolean
  readonly value: boolean
  readonly line: boolean
}

export const NOTHING_CUT: RowOverflow = { title: false, value: false, line: false }

export function measureOverflow(row: Element): RowOverflow {
  const part = (name: string) => row.querySelector<HTMLElement>(`.orvek-sd-row-${name}`)
  const [title, value, line] = [part('kicker'), part('value'), part('sub')]
  const isWide = (element: HTMLElement | null) => element !== null && element.scrollWidth > element.clientWidth + 1
  const isHigh = (element: HTMLElement | null) => element !== null && element.scrollHeight > element.clientHeight + 1
  return { title: isWide(title), value: isWide(value) || isHigh(value), line: isHigh(line) }
}

export const isSameOverflow = (one: RowOverflow = NOTHING_CUT, other: RowOverflow = NOTHING_CUT): boolean =>
  one.title === other.title && one.value === other.value && one.line === other.line

/** Sets the answers below their texts in all rows when in one of them they would take half the room. */
export function layOutAnswers(root: HTMLElement): void {
  root.setAttribute('data-sd-answers', 'measure')
  const isTight = [...root.querySelectorAll<HTMLElement>('.orvek-sd-row-line')].some((line) => {
    const answers = line.querySelector<HTMLElement>('.orvek-sd-row-answers')
    const { paddingLeft, paddingRight } = getComputedStyle(line)
    const room = line.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight)
    return answers !== null && answers.scrollWidth > room * 0.45
  })
  if (isTight) root.setAttribute('data-sd-answers', 'grid')
  else root.removeAttribute('data-sd-answers')
}
