/*
 * Steps over code between two runs of backticks, so that nothing inside is read as another
 * construct.
 */
import { BacktickRunIndex, backtickRunLength } from '../../code-ranges'
import type { InlineDetector } from '../paragraph'
import type { SourceScanner } from '../scanner'

function backtickRuns(scanner: SourceScanner): BacktickRunIndex {
  scanner.tick(scanner.text.length)
  return new BacktickRunIndex(scanner.text)
}

/** Code makes no island. It only hides what it holds. */
export const inlineCode: InlineDetector = (scanner, at, { to }) => {
  const ticks = backtickRunLength(scanner.text, at)
  const closer = scanner.table(backtickRuns).next(ticks, at + ticks)
  if (closer !== -1 && closer + ticks <= to) return { to: closer + ticks }
  // Without a closer in this paragraph, only the backticks are skipped, and the text behind them
  // is still read.
  return scanner.paragraphMayGrow(to) ? { isUndecided: true } : { to: at + ticks }
}
