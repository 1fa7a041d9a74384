import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

/** What a markdown renderer may read. */
export interface SyntaxOptions {
  readonly math: boolean
  readonly rawHtml: boolean
  /** Whether pictures that stand in the text itself are shown. */
  readonly dataImages: boolean
  /** The text is a person's own words, so raw HTML in it is never read. */
  readonly personWords: boolean
}

const DEFAULTS: SyntaxOptions = { math: true, rawHtml: true, dataImages: false, personWords: false }

const SyntaxOptionsContext = sharedContext<SyntaxOptions>('@quendal/rich-content/syntax-options', DEFAULTS)

export const useSyntaxOptions = (): SyntaxOptions => use(SyntaxOptionsContext)

/** The options for what is inside: each as it is given there, else as it is further out. */
export function mergeSyntaxOptions(above: SyntaxOptions, given: Partial<SyntaxOptions>): SyntaxOptions {
  const personWords = given.personWords ?? above.personWords
  return {
    personWords,
    math: given.math ?? above.math,
    rawHtml: !personWords && (given.rawHtml ?? above.rawHtml),
    dataImages: given.dataImages ?? above.dataImages,
  }
}

export function SyntaxOptionsProvider({ children, ...given }: Partial<SyntaxOptions> & { children?: ReactNode }) {
  const above = useSyntaxOptions()
  const { math, rawHtml, dataImages, personWords } = mergeSyntaxOptions(above, given)
  const isSame =
    math === above.math &&
    rawHtml === above.rawHtml &&
    dataImages === above.dataImages &&
    personWords === above.personWords
  if (isSame) return children
  return <SyntaxOptionsContext value={{ math, rawHtml, dataImages, personWords }}>{children}</SyntaxOptionsContext>
}
