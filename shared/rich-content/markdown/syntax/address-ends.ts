import type { Code, Construct, ConstructRecord, Effects, Extension, State } from 'micromark-util-types'

const SIGN = /[。、，；！？…「」『』（）【】《》〈〉〔〕“”]/
const LETTER = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u
/** Japanese words go on with them behind a name, and Korean ones with these particles. */
const GOES_ON = /[\p{Script=Hiragana}을를는]/u
/** It marks an object, and begins no word. */
const OBJECT = 'を'
/** It also stands in titles. */
const COLON = '：'
const EAST_ASIAN = new RegExp(`${SIGN.source}|${LETTER.source}|${COLON}`, 'u')

const HOST = String.raw`^(?:https?:\/\/)?(?:www\.)?(?!www\.)[^\s/?#]+\.[a-z]{2,}`
const IS_HOST = new RegExp(`${HOST}$`, 'i')
const IS_HOST_WITH_SLASH = new RegExp(`${HOST}/$`, 'i')

/**
 * Whether the letter behind the address is the sentence's. A path such as "/wiki/東京" and a host such as "日本語.jp" go on in
 * their script, as do "/wiki/Tシャツ" and "/wiki/C语言".
 */
function beginsWords(letter: string, address: string): boolean {
  if (letter === COLON || letter === OBJECT) return true
  if (!LETTER.test(letter)) return false
  if (IS_HOST.test(address) || /[)\]*~"]$/.test(address)) return true
  return GOES_ON.test(letter) && (/[a-z\d]$/i.test(address) || IS_HOST_WITH_SLASH.test(address))
}

const BLANK = 32
const isAscii = (code: Code) => code === null || code < 128
const isEastAsian = (code: Code) => !isAscii(code) && EAST_ASIAN.test(String.fromCharCode(Number(code)))

/** The library's construct, to which the sentence behind an address looks like a blank. */
const endingInTime = (construct: Construct): Construct => ({
  ...construct,
  previous(code) {
    return isEastAsian(code) || construct.previous?.call(this, code) !== false
  },
  tokenize(effects, ok, nok) {
    const start = this.now()
    let written: Code = null
    let isRead = false
    const isEnd = (code: Code) => {
      if (isAscii(code)) return false
      const letter = String.fromCharCode(Number(code))
      return (
        SIGN.test(letter) ||
        (isAscii(this.previous) && beginsWords(letter, this.sliceSerialize({ start, end: this.now() })))
      )
    }
    const reading =
      (state: State): State =>
      (code) => {
        written = code
        const next = state(isEnd(code) ? BLANK : code)
        return isRead || !next ? next : reading(next)
      }
    // The parser itself has to be told what is written.
    const leaving = (state: State) => () => state(written)
    const part = (inner: Construct): Construct => ({
      ...inner,
      tokenize(_, found, missed) {
        return inner.tokenize.call(this, blinded, leaving(found), leaving(missed))
      },
    })
    const blinded: Effects = {
      ...effects,
      attempt: (inner, ...next) => effects.attempt(part(inner as Construct), ...next),
      check: (inner, ...next) => effects.check(part(inner as Construct), ...next),
    }
    const end = (state: State) =>
      leaving((code) => {
        isRead = true
        return state(code)
      })
    // Before "www." it asks for a blank or a bracket, and knows only those of English.
    const context = isEastAsian(this.previous) ? Object.create(this, { previous: { value: BLANK } }) : this
    return reading(construct.tokenize.call(context, blinded, end(ok), end(nok)))
  },
})

const ADDRESSES = ['protocolAutolink', 'wwwAutolink']

/**
 * Chinese and Japanese have no blank between an address and the next word. By the common rules, all of the sentence would
 * belong to the address.
 */
export function withAddressEnds(syntax: Extension): Extension {
  const text: ConstructRecord = {}
  for (const [code, constructs] of Object.entries(syntax.text ?? {})) {
    text[code] = [constructs ?? []]
      .flat()
      .map((construct) => (ADDRESSES.includes(construct.name ?? '') ? endingInTime(construct) : construct))
  }
  return { ...syntax, text }
}
