import { withDecimalPoints } from '@quendal/kit/decimal-sign'
import { readWrittenNumber } from '@quendal/kit/written-number'

/** The digits of a search that is one amount, however it is written, such as "1.250,50 €". */
export function amountIn(search: string): { readonly whole: string; readonly fraction: string } | undefined {
  const [inEnglish = search] = withDecimalPoints([search])
  const written = readWrittenNumber(inEnglish)
  return written && !written.short
    ? { whole: written.whole.replaceAll(',', ''), fraction: written.fraction }
    : undefined
}
