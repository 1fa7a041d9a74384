import { attention } from 'micromark-core-commonmark'
import type { Code, Construct, Extension } from 'micromark-util-types'

const isSign = (code: Code, signs: RegExp) => code !== null && code > 0 && signs.test(String.fromCharCode(code))

const LETTER =
  /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}ー\p{Script=Hangul}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u
/** No bold words end with an opening bracket, or begin with a comma: a lone star there marks a note. */
const BEFORE_END = /[^\s\p{Ps}\p{Pi}]/u
const BEHIND_START = /[^\s\p{Pe}\p{Pf}.,:;!?、。，．：；！？・…]/u

/** A blank is often forgotten behind them, as in "**Price:**5 €". */
const END_OF_WORDS = /[:.!?…]/u
const WORD = /[\p{L}\p{N}]/u

const DIGIT = /\d/
const FACTOR = /[\p{Script=Latin}\p{Script=Cyrillic}\d]/u

/** As in "2*3*4", "price*1.19" and "2**10". Numbers alone are bold within a word, as in "H**2**O". */
function isArithmetic(before: Code, behind: Code, length: number): boolean {
  const digits = [before, behind].filter((code) => isSign(code, DIGIT)).length
  return isSign(before, FACTOR) && isSign(behind, FACTOR) && digits >= length
}

const emphasis: Construct = {
  ...attention,
  tokenize(effects, ok, nok) {
    const { previous } = this
    const endSequence = (code: Code) => {
      const stars = this.events.at(-1)?.[1]
      if (!stars) return ok(code)
      const length = stars.end.offset - stars.start.offset
      if (isSign(code, LETTER) && isSign(previous, BEFORE_END)) stars._close = true
      if (isSign(previous, LETTER) && isSign(code, BEHIND_START)) stars._open = true
      if (length === 2 && isSign(code, WORD) && isSign(previous, END_OF_WORDS)) stars._close = true
      if (isArithmetic(previous, code, length)) {
        stars._open = false
        stars._close = false
      }
      return ok(code)
    }
    return attention.tokenize.call(this, effects, endSequence, nok)
  },
}

const STAR = 42

/**
 * Chinese, Japanese, Korean, Thai and their neighbours have no blank between a closing bracket and the next word. By the
 * common rules "**" would then close nothing. And of "2*3*4" only "234" would be left.
 */
export const wordedEmphasis: Extension = { text: { [STAR]: emphasis } }
