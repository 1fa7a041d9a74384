// Whoever presses "Send" on a slow site, and sees nothing happen, presses it again. The engine would send the form once more.

/** Hardly any server takes longer. Where the network has gone without a word, somebody may have to send it again. */
const LONGEST_ANSWER_MS = 60_000

let last = ''
let lastAddress = ''
let awaited = ''
let awaitedSince = 0

/** A field in which no file is chosen gives one without a name, made that moment. */
const written = (value: FormDataEntryValue) =>
  typeof value === 'string' ? value : [value.name, value.name && value.lastModified, value.size]

/** For what is about to be sent: whether the server has yet to answer the very same form. */
export function isFormOnItsWay({ destination, formData }: NavigateEvent): boolean {
  if (!formData) return false
  lastAddress = destination.url
  last = JSON.stringify([destination.url, ...[...formData].map(([name, value]) => [name, written(value)])])
  return last === awaited && performance.now() - awaitedSince < LONGEST_ANSWER_MS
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
