// Fits a card into its room: the title's size, the photo's box, and which rows stay in reach while the rest scrolls.
import { COMPACT_QUERY } from './buttons'

const MAX_PHOTO = 384
const MIN_PICTURE = 96
const STEPS = 10

/** Runs now, and whenever the layout inside the element may have changed. The answer ends it. */
export function watchDeckLayout(
  element: HTMLElement,
  run: () => void,
  ...more: readonly (Element | null)[]
): () => void {
  const watched = [element, ...more].filter((each) => each !== null)
  const sizes = new Map<Element, string>()
  const listening = new AbortController()
  const sizeOf = (each: Element) => `${Math.round(each.clientWidth)} ${Math.round(each.clientHeight)}`
  const runAndNote = () => {
    if (listening.signal.aborted) return
    run()
    for (const each of watched) sizes.set(each, sizeOf(each))
  }
  runAndNote()
  if (document.fonts.status === 'loading') void document.fonts.ready.then(runAndNote)
  element.addEventListener('load', runAndNote, { capture: true, signal: listening.signal })
  // What the run itself has changed is noted, and starts no other.
  const observer = new ResizeObserver((entries) => {
    if (entries.some(({ target }) => sizes.get(target) !== sizeOf(target))) runAndNote()
  })
  for (const each of watched) observer.observe(each)
  return () => {
    listening.abort()
    observer.disconnect()
  }
}

const setPx = (element: HTMLElement, name: string, px: number) =>
  px > 0 ? element.style.setProperty(name, `${px}px`) : element.style.removeProperty(name)

function fitPhoto(layer: HTMLElement): void {
  const photo = layer.querySelector<HTMLElement>('.orvek-sd-media[data-shape="fill"]')
  if (!photo) return
  delete photo.dataset.sdFitted
  if (photo.clientWidth === 0) {
    photo.style.removeProperty('--sd-photo-w')
    photo.style.removeProperty('--sd-photo-h')
    return
  }
  const picture = photo.querySelector('img')
  const ratio = picture?.naturalWidth ? picture.naturalWidth / picture.naturalHeight : 4 / 3
  const yields = layer.hasAttribute('data-sd-photo-yields')
  const given = photo.clientHeight
  const isShort = matchMedia(COMPACT_QUERY).matches && given < 200
  const least = yields ? Math.max(MIN_PICTURE, given) : Math.min(300, Math.max(200, layer.clientHeight / 2))
  const height = Math.round(Math.min(photo.clientWidth / ratio, MAX_PHOTO, isShort ? least : given))
  photo.style.setProperty('--sd-photo-h', `${height}px`)
  photo.style.setProperty('--sd-photo-w', `${Math.round(Math.min(photo.clientWidth, height * ratio))}px`)
  photo.dataset.sdFitted = ''
}

const neededHeight = (block: HTMLElement, text: HTMLElement) =>
  block.scrollHeight + Math.max(0, text.scrollHeight - text.clientHeight)

/** Measures the block at its own height, without what the last fit has made of it. */
function atOwnHeight<Result>(layer: HTMLElement, block: HTMLElement, measure: () => Result): Result {
  for (const stuck of block.querySelectorAll('[data-sd-stick]')) stuck.removeAttribute('data-sd-stick')
  layer.removeAttribute('data-sd-overflow')
  block.style.minHeight = '0'
  try {
    return measure()
  } finally {
    block.style.minHeight = ''
  }
}

/** Marks a layer whose content is higher than itself, and keeps its answers in reach. */
function settle(layer: HTMLElement, needed: number): void {
  layer.toggleAttribute('data-sd-overflow', needed > layer.clientHeight + 1)
  stackCardFoot(layer)
}

/** Gives the text the largest size at which the whole card fits. */
export function fitTitle(
  layer: HTMLElement,
  block: HTMLElement,
  text: HTMLElement,
  smallest: number,
  largest: number,
): void {
  fitPhoto(layer)
  const needed = atOwnHeight(layer, block, () => {
    let [low, high] = [smallest, Math.max(smallest, largest)]
    const fits = (size: number) => {
      text.style.fontSize = `${size}px`
      return neededHeight(block, text) <= layer.clientHeight && text.scrollWidth <= text.clientWidth + 1
    }
    if (fits(high)) low = high
    for (let step = 0; step < STEPS && low < high; step++) {
      const size = (low + high) / 2
      if (fits(size)) low = size
      else high = size
    }
    text.style.fontSize = `${Math.floor(low)}px`
    return neededHeight(block, text)
  })
  settle(layer, needed)
}

/** For cards whose title has the size that the style rules give it. */
export function layOutCard(layer: HTMLElement, card: HTMLElement): void {
  fitPhoto(layer)
  settle(
    layer,
    atOwnHeight(layer, card, () => card.scrollHeight),
  )
}

/** Whoever has asked for larger text gets larger titles too. */
export const textPx = (px: number): number =>
  (px * Number.parseFloat(getComputedStyle(document.documentElement).fontSize)) / 16

export const largestTitle = (layer: HTMLElement): number =>
  Math.min(textPx(56), Math.max(textPx(24), layer.clientWidth / 12))

/** Shrinks the pictures of a host's face before the card has to scroll. */
export function fitFacePictures(layer: HTMLElement, card: HTMLElement): void {
  delete card.dataset.sdFitPics
  card.style.removeProperty('--sd-face-pic-max')
  const overflow = () => layer.scrollHeight - layer.clientHeight
  const pictures = card.querySelectorAll<HTMLElement>('.orvek-sd-hero[data-face] :is(img, video, canvas)')
  const tallest = Math.max(0, ...[...pictures].map(({ offsetHeight }) => offsetHeight))
  if (overflow() <= 1 || tallest <= MIN_PICTURE) return
  let cap = Math.max(MIN_PICTURE, Math.floor(tallest - overflow()))
  card.dataset.sdFitPics = ''
  for (let pass = 0; pass < 5; pass++) {
    card.style.setProperty('--sd-face-pic-max', `${cap}px`)
    if (cap <= MIN_PICTURE || overflow() <= 1) break
    cap = Math.max(MIN_PICTURE, cap - overflow())
  }
}

const ANSWER_ROWS = '.orvek-sd-turnrow, .orvek-sd-degree, .orvek-sd-notice-slot'
const FOCUSABLE = 'button, a[href], input, select, textarea, [tabindex]:not([tabindex="-1"])'

const heightOf = (elements: readonly HTMLElement[]) => elements.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0)

/** The card's last rows, which the person answers with, from the bottom up. */
function footOf(layer: HTMLElement, card: HTMLElement): HTMLElement[] {
  const rows = [...card.children].filter((child) => child instanceof HTMLElement)
  const foot: HTMLElement[] = []
  const tools = rows.findLast((row) => row.matches('.orvek-sd-more') && row.querySelector('.orvek-sd-tools'))
  const after = tools?.nextElementSibling
  if (after instanceof HTMLElement && after.matches('.orvek-sd-tool-panel') && after.offsetHeight > 0) foot.push(after)
  const anchor = tools ?? rows.findLast((row) => row.matches(ANSWER_ROWS))
  if (anchor && (tools || !anchor.nextElementSibling)) {
    foot.push(anchor)
    let before = anchor.previousElementSibling
    while (before instanceof HTMLElement && before.matches(ANSWER_ROWS)) {
      foot.push(before)
      before = before.previousElementSibling
    }
  }
  foot.push(...rows.filter((row) => row.matches('[data-sd-foot]') && !foot.includes(row)).reverse())
  const choices = rows.find((row) => row.matches('.orvek-sd-choices'))
  const controlBefore = [...card.querySelectorAll(FOCUSABLE)].some(
    (control) =>
      !control.closest('.orvek-sd-choices, .orvek-sd-kicker') &&
      choices &&
      control.compareDocumentPosition(choices) & Node.DOCUMENT_POSITION_FOLLOWING,
  )
  const mayStick = foot.length === 0 && !card.querySelector('.orvek-sd-reveal') && !controlBefore
  if (choices && mayStick && choices.offsetHeight <= layer.clientHeight / 2) foot.push(choices)
  return foot
}

/** While the card scrolls, the rows that answer it stay at its bottom, unless a notice needs the room. */
function stackCardFoot(layer: HTMLElement): void {
  const card = layer.querySelector<HTMLElement>('.orvek-sd-card')
  if (!card) return
  let foot = layer.hasAttribute('data-sd-overflow') ? footOf(layer, card) : []
  const notice = card.querySelector<HTMLElement>('.orvek-sd-notice-slot:not(:empty)')
  if (notice && foot.includes(notice) && heightOf(foot) > layer.clientHeight) {
    foot = foot.filter((row) => row !== notice)
  }
  const actions = notice?.querySelector<HTMLElement>('.orvek-sd-refusal-actions')
  const mustShow = notice && !foot.includes(notice) && layer.hasAttribute('data-sd-overflow')
  if (mustShow && layer.clientHeight - heightOf(foot) < (actions?.offsetHeight ?? 0)) foot = []

  for (const stuck of card.querySelectorAll<HTMLElement>('[data-sd-stick]')) {
    if (foot.includes(stuck)) continue
    delete stuck.dataset.sdStick
    stuck.style.removeProperty('--sd-stick')
  }
  let below = 0
  for (const [at, row] of foot.entries()) {
    row.dataset.sdStick = at === foot.length - 1 ? 'top' : ''
    row.style.setProperty('--sd-stick', `${below}px`)
    below += row.offsetHeight
  }
  setPx(layer, '--sd-stick-h', below)
  if (mustShow) notice.scrollIntoView({ block: foot.length > 0 ? 'nearest' : 'start' })
}
