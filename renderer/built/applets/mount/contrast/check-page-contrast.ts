import type { AppletReport } from '@quendal/applets/contract'
import { globalSlot } from '@quendal/kit/global-slot'
import { idleWindow, whenIdle } from '@quendal/kit/idle/moments'
import { backgroundsReader } from './backgrounds'
import { colorReader } from './colors'
import { findLowContrast, type PaleText } from './find-low-contrast'
import { repairContrast, takeBackRepair } from './repair'

const MOST_LISTED = 6
const LONGEST_TEXT = 40
/** So many elements are looked at before the page gets its turn. */
const SLICE = 300

const quoted = (text: string) =>
  JSON.stringify(text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT - 1)}…` : text)

const listed = (texts: readonly PaleText[], line: (text: PaleText) => string) =>
  texts.slice(0, MOST_LISTED).map(line).join('; ') +
  (texts.length > MOST_LISTED ? ` (+${texts.length - MOST_LISTED} more)` : '')

const lowContrastSentence = (low: readonly PaleText[], repaired: number): string =>
  `Text too pale to read on its background: ${listed(low, ({ text, ratio, required }) => `${quoted(text)} ${ratio.toFixed(1)}:1 (needs ${required}:1)`)}. ${repaired} recolored with the theme's text color — set text-foreground / text-primary-foreground on a theme background to choose your own.`

const smallTextSentence = (small: readonly PaleText[]) =>
  `Text too small to read on a phone: ${listed(small, ({ text, fontSizePx }) => `${quoted(text)} ${fontSizePx}px`)}. Use at least 12px (text-xs).`

interface ContrastResult {
  readonly low: readonly PaleText[]
  readonly repaired: readonly PaleText[]
  readonly small: readonly PaleText[]
}

export interface ContrastCheck {
  /** The applet, in reports. */
  readonly where: string
  report(report: AppletReport): void
  /** Ends the check where it is. */
  readonly signal?: AbortSignal
  /** Told before the page gets its turn: what has changed until then was changed by the check. */
  onSlice?(): void
}

const nextTurn = () =>
  new Promise<void>((resolve) => {
    const page = idleWindow()
    if (page) whenIdle(page, resolve)
    else resolve()
  })

/** A button that is being switched on would get a colour for the ground that it only passes through, and keep that. */
function endColorChanges(): void {
  for (const motion of document.getAnimations()) {
    if (motion instanceof CSSTransition && motion.transitionProperty.includes('color')) motion.finish()
  }
}

/** Finds the texts among these elements that nobody can read, and gives them a colour that is. */
export async function checkPageContrast(
  elements: readonly Element[],
  { where, report, signal, onSlice }: ContrastCheck,
): Promise<ContrastResult> {
  const low: PaleText[] = []
  const repaired: PaleText[] = []
  const small: PaleText[] = []
  const read = colorReader(document)
  for (let start = 0; read && start < elements.length; start += SLICE) {
    if (start > 0) await nextTurn()
    if (signal?.aborted) break
    const slice = elements.slice(start, start + SLICE).filter((element) => element.isConnected)
    for (const element of slice) takeBackRepair(element)
    endColorChanges()
    const backgroundsBehind = backgroundsReader(read)
    const found = findLowContrast(slice, read, backgroundsBehind)
    low.push(...found.low)
    small.push(...found.small)
    repaired.push(...repairContrast(found.low, read, backgroundsBehind))
    onSlice?.()
  }

  const reported = globalSlot('quendal.applets.contrast-reported', () => new Set<string>())
  function reportOnce(key: string, code: string, texts: readonly PaleText[], sentence: () => string): void {
    if (texts.length === 0 || reported.has(key)) return
    reported.add(key)
    report({ code, message: sentence(), retryable: false, where })
  }
  reportOnce(`low:${where}`, 'page_low_contrast', low, () => lowContrastSentence(low, repaired.length))
  reportOnce(`small:${where}`, 'page_small_text', small, () => smallTextSentence(small))
  return { low, repaired, small }
}
