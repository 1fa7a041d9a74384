import { variableTokenState } from '@quendal/rich-content/variables/token-state'
import { findTemplateVariables } from '../../source/template-variables'
import type { CodeLine, CodeToken } from '../highlight/token-lines'
import type { AccentRange, JsonAccent } from './json-accents'

export interface DrawnToken extends CodeToken {
  readonly accent?: JsonAccent
  /** A variable of the prompt around. */
  readonly variable?: { readonly state: string; readonly title: string }
}

interface PlacedToken {
  readonly start: number
  readonly token: DrawnToken
}

function placed(tokens: readonly DrawnToken[]): PlacedToken[] {
  let start = 0
  return tokens.map((token) => {
    const place = { start, token }
    start += token.content.length
    return place
  })
}

const part = ({ start, token }: PlacedToken, from: number, to: number): DrawnToken[] => {
  const content = token.content.slice(Math.max(0, from - start), Math.max(0, to - start))
  return content ? [{ ...token, content }] : []
}

/** Cuts the tokens at the ranges' ends; those inside a range are what `inside` makes of them. */
function layOver<Range extends { readonly start: number; readonly end: number }>(
  tokens: readonly DrawnToken[],
  ranges: readonly Range[],
  inside: (covered: readonly DrawnToken[], range: Range) => readonly DrawnToken[],
): DrawnToken[] {
  const places = placed(tokens)
  const drawn: DrawnToken[] = []
  let next = 0
  let done = 0
  /** Takes what lies before this place. */
  const takeUntil = (end: number): DrawnToken[] => {
    const taken: DrawnToken[] = []
    for (let place = places[next]; place && place.start < end; place = places[next]) {
      taken.push(...part(place, done, end))
      if (place.start + place.token.content.length > end) break
      next++
    }
    done = end
    return taken
  }
  for (const range of ranges) {
    drawn.push(...takeUntil(range.start))
    drawn.push(...inside(takeUntil(range.end), range))
  }
  return [...drawn, ...takeUntil(Number.POSITIVE_INFINITY)]
}

/** The tokens of a line as they are drawn. Without colours of its own, the line is one plain token. */
export function tokensOfLine(
  text: string,
  coloured: CodeLine | undefined,
  accents: readonly AccentRange[],
  withVariables: boolean,
): readonly DrawnToken[] {
  const plain: CodeLine = text === '' ? [] : [{ content: text }]
  const tokens = coloured ?? plain
  const accented = accents.length > 0 ? layOver(tokens, accents, accentuate) : tokens
  if (!withVariables || !text.includes('{{')) return accented
  return layOver(accented, findTemplateVariables(text), (_, { raw }) => [
    { content: raw, variable: variableTokenState(raw) },
  ])
}

/** An accent has a colour of its own, in place of the theme's. */
const accentuate = (covered: readonly DrawnToken[], { accent }: AccentRange): DrawnToken[] =>
  covered.map(({ content, fontStyle }) => ({ content, accent, ...(fontStyle && { fontStyle }) }))
