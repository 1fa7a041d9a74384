import {
  begunTagStart,
  cleanedOf,
  collapseBlankLines,
  endsInBegunName,
  findArrivingCode,
  type SplitThinking,
} from './split'
import { codeAt } from './tags'

const ANY_TAG = /<\/?(?:think|reasoning)/i
const LONGEST_TAG_START = '</reasoning'.length

/** Whether what comes next can still decide what a tag of this text is. */
function hasOpenQuestion(text: string): boolean {
  if (!ANY_TAG.test(text)) return false
  const last = findArrivingCode(text).at(-1)
  const openCode = last?.end === text.length ? text.slice(last.start) : ''
  return ANY_TAG.test(openCode) || ANY_TAG.test(text.slice(text.lastIndexOf('>') + 1))
}

/** Two stretches that were read apart; the first ends in a blank line. */
const joined = (before: string, after: string) => (before === '' ? after : before + after.replace(/^\n+/, ''))

interface LastRead {
  readonly length: number
  /** What was shown, with a tag at its end that may still become one of thinking. */
  readonly shown: string
  readonly isThinking: boolean
  /** Whether all tags so far were read for good. */
  readonly isSure: boolean
}

const BEGINNING: LastRead = { length: 0, shown: '', isThinking: false, isSure: true }

/**
 * `splitThinking` for one text that grows. It gives the same, but reads only what is new while that holds nothing that
 * could matter to the rest. Each text must begin with the one before; a shorter one begins anew.
 */
export function growingThinking(): (text: string) => SplitThinking {
  let last = BEGINNING
  /** What is shown of the paragraphs that nothing can change any more. */
  let settled = ''
  /** What was read behind them, without its blocks, and up to where in the text. */
  let kept = { text: '', end: 0 }

  function readAnew(text: string): LastRead {
    const rest = kept.text + text.slice(kept.end)
    const { text: cleaned, unclosedAt, endsInBlock, strayClosers } = cleanedOf(rest, findArrivingCode)
    const readable = collapseBlankLines(cleaned.slice(0, unclosedAt ?? cleaned.length), findArrivingCode)
    const shown = joined(settled, readable)
    const isSure = !endsInBlock && !hasOpenQuestion(cleaned)
    if (isSure) {
      // Where a stray tag was dropped, what stood around it may now look like another one.
      kept = { text: strayClosers.length > 0 ? rest : cleaned, end: text.length }
      settle()
    }
    return { length: text.length, shown, isThinking: unclosedAt !== null, isSure }
  }

  function settle() {
    const { text, end } = kept
    const code = findArrivingCode(text)
    let blank = text.lastIndexOf('\n\n')
    for (let range = codeAt(code, blank); range; range = codeAt(code, blank)) {
      blank = text.lastIndexOf('\n\n', range.start)
    }
    const next = blank + 2
    if (blank <= 0 || next >= text.length || text[next] === '\n') return
    const before = cleanedOf(text.slice(0, next), findArrivingCode)
    if (before.unclosedAt !== null || before.endsInBlock) return
    settled = joined(settled, collapseBlankLines(before.text, findArrivingCode))
    kept = { text: text.slice(next), end }
  }

  return (text) => {
    if (text.length < last.length) {
      last = BEGINNING
      settled = ''
      kept = { text: '', end: 0 }
    }
    const fresh = text.slice(last.length)
    const mayHoldTag = ANY_TAG.test(text.slice(Math.max(0, last.length - LONGEST_TAG_START)))
    if (!last.isSure || mayHoldTag || (last.shown.slice(-2) + fresh).includes('\n\n\n')) last = readAnew(text)
    else {
      const shown = last.isThinking ? last.shown : last.shown + fresh
      last = { ...last, length: text.length, shown }
    }
    const { shown, isThinking, isSure } = last
    const mayBegin = !isThinking && (!isSure || endsInBegunName(shown))
    const end = mayBegin ? begunTagStart(shown, findArrivingCode) : shown.length
    return { visible: shown.slice(0, end).trimStart(), isThinking }
  }
}
