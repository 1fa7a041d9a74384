/*
 * Puts one function on the window that colours a code to its end and counts the distinct light
 * colours. Each call runs a new `CodeHighlight` and counts over the highlight that was published
 * last.
 */
import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import { CodeHighlight, type Highlight } from '../../../code-highlight'

export interface ColouringPage {
  /** How many colours the code has in the end. */
  colour(code: string, language: string, theme: string): Promise<number>
}

runOwnScriptsOnly()
const page: ColouringPage = {
  async colour(code, language, theme) {
    let last: Highlight | undefined
    const publish = (highlight: Highlight) => {
      last = highlight
    }
    await new CodeHighlight().run({ code, language, theme }, () => false, publish)
    return new Set(last?.lines.flat().map(({ light }) => light)).size
  },
}
Object.assign(window, { colouring: page })
