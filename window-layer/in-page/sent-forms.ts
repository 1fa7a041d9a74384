// Whoever presses "Send" on a slow site, and sees nothing happen, presses it again. The engine would send the form once more.

/** Hardly any server takes longer. Where the network has gone without a word, somebody may have to send it again. */
const LONGEST_ANSWER_MS = 60_000

let last = ''
let lastAddress = ''
let awaited = ''
let awaitedSince = 0

const isAwaiting = () => awaited !== '' && performance.now() - awaitedSince < LONGEST_ANSWER_MS

/** A field in which no file is chosen gives one without a name, made that moment. */
const written = (value: FormDataEntryValue) =>
  typeof value === 'string' ? value : [value.name, value.name && value.lastModified, value.size]

/** For what is about to be sent: whether the server has yet to answer the very same form. */
export function isFormOnItsWay({ destination, formData }: NavigateEvent): boolean {
  if (!formData) return false
  lastAddress = destination.url
  last = JSON.stringify([destination.url, ...[...formData].map(([name, value]) => [name, written(value)])])
  return last === awaited && isAwaiting()
}

/** The way of new windows, of which the engine asks without touching the page. */
const openBeside = (href: string) => Object.assign(document.createElement('a'), { href, target: '_blank' }).click()

/** Old pages have links to "#" for buttons. Where no such place is there, the page itself may show something else then. */
function isScrolledTo(hash: string): boolean {
  const place = document.getElementById(hash.slice(1))
  place?.scrollIntoView()
  return place !== null || hash === ''
}

/**
 * Whatever is followed has the engine give up the answer, also where it leaves the page as it is: a step within it, or a page for
 * the browser. The form would stand there as if it had not been sent.
 */
export function isFollowedBesideForm(event: NavigateEvent): boolean {
  const { destination, formData, downloadRequest, navigationType, userInitiated } = event
  if (!userInitiated || formData || downloadRequest || navigationType === 'traverse' || !isAwaiting()) return false
  const url = new URL(destination.url)
  if (destination.sameDocument) return isScrolledTo(url.hash)
  if (url.origin === origin || window !== window.top) return false
  openBeside(url.href)
  return true
}

/** The same for a letter or a call, of which the engine tells nobody before. */
export function followLettersBesideForm(event: MouseEvent): void {
  const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
  if (!link || event.defaultPrevented || !isAwaiting() || !/^(mailto|tel):/.test(link.href)) return
  event.preventDefault()
  openBeside(link.href)
}

export function awaitAnswer(isAwaited: boolean, address?: string): void {
  if (address !== undefined && address !== lastAddress) return
  awaited = isAwaited ? last : ''
  awaitedSince = performance.now()
}

export function awaitAnswerInFrame(isAwaited: boolean, address: string, within: Window = window): void {
  for (let nth = 0; nth < within.length; nth++) {
    const frame = within[nth] as Window & { awaitAnswer?: typeof awaitAnswer }
    try {
      frame.awaitAnswer?.(isAwaited, address)
    } catch {
      // It is of another site.
      continue
    }
    awaitAnswerInFrame(isAwaited, address, frame)
  }
}
