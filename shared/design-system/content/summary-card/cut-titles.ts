const CUT = '[data-summary-card-cut]'
const SLACK_PX = 0.5

const isCut = (box: Element): boolean =>
  [box, ...box.querySelectorAll('*')].some(
    ({ scrollWidth, clientWidth }) => clientWidth > 0 && scrollWidth > clientWidth + SLACK_PX,
  )

const waiting = new Set<Element>()

/** All widths of all cards are read before the first title is written, which would make the next reading costly. */
function titleWhatIsCut(): void {
  const cuts = [...waiting].flatMap((card) =>
    [...card.querySelectorAll(CUT)].map((box) => ({
      box,
      title: isCut(box) ? box.textContent.replace(/\s+/g, ' ').trim() : '',
    })),
  )
  waiting.clear()
  for (const { box, title } of cuts) {
    if (!title) box.removeAttribute('title')
    else if (box.getAttribute('title') !== title) box.setAttribute('title', title)
  }
}

/** Before the next paint, what is cut in the card gets its text as its title. */
export function checkCuts(card: Element | null): void {
  if (!card) return
  if (waiting.size === 0) queueMicrotask(titleWhatIsCut)
  waiting.add(card)
}

let sizes: ResizeObserver | undefined

/** Checks again whenever the card's size changes. */
export function watchCuts(card: Element): () => void {
  sizes ??= new ResizeObserver((entries) => {
    for (const { target } of entries) checkCuts(target)
  })
  sizes.observe(card)
  return () => {
    sizes?.unobserve(card)
    waiting.delete(card)
  }
}
