/*
 * Checks which route a JSON fence takes for a given set of facts, and at which lengths a growing
 * text counts as whole. Each table row lists just the facts that differ from a plain, finished
 * JSON block.
 */
import { expect, test } from 'vitest'
import { ClosedBrackets } from './closed-brackets'
import { type FenceFacts, type FenceRoute, fenceRoute } from './fence-route'

const PLAIN: FenceFacts = {
  isStreaming: false,
  isJson: true,
  canConvert: true,
  isSchema: false,
  hasLiveKind: false,
  looksLikeKind: false,
  hasKindMarkers: false,
  isDrawnAbove: false,
  inKindChat: false,
  viewerFirst: false,
  viewerBound: false,
}
const KIND = { hasLiveKind: true, looksLikeKind: true, hasKindMarkers: true }

test.for<[string, Partial<FenceFacts>, FenceRoute]>([
  ['plain JSON', {}, 'viewer'],
  ['broken JSON of a kind', { ...KIND, isJson: false }, 'viewer'],
  ['a value of a kind', KIND, 'answer-value'],
  ['the same value inside its own drawing', { ...KIND, isDrawnAbove: true }, 'viewer'],
  ['the same, where the host has a viewer', { ...KIND, isDrawnAbove: true, viewerBound: true }, 'generic'],
  ['a kind that is gone', { hasKindMarkers: true, viewerBound: true }, 'generic'],
  ['a schema that pins a kind', { ...KIND, isSchema: true, viewerBound: true }, 'viewer'],
  ['the source of a kind', { ...KIND, canConvert: false, viewerBound: true }, 'viewer'],
  ['arriving JSON', { isStreaming: true }, 'arriving-card'],
  ['arriving JSON in unified blocks', { isStreaming: true, viewerFirst: true }, 'arriving-viewer'],
  ['an arriving kind in chat', { isStreaming: true, inKindChat: true, looksLikeKind: true }, 'loading-kind'],
])('%s', ([, facts, route]) => {
  expect(fenceRoute({ ...PLAIN, ...facts })).toBe(route)
})

test('a growing text is whole when its brackets have closed, wherever it was cut', () => {
  // Unescaped, this is {"a\"}": ["\\", {}], "b": "]"} and a line break. Brackets inside quotes
  // must not count, the escaped quote must not end its key, and the pair of backslashes must leave
  // the quote after it free to close.
  const text = '{"a\\"}": ["\\\\", {}], "b": "]"}\n'
  const brackets = new ClosedBrackets()
  const wholeAt = [...text].map((_, index) => index + 1).filter((length) => brackets.take(text.slice(0, length)))
  expect(wholeAt).toEqual([text.length - 1, text.length])
  // The same instance now gets texts that don't continue the last one, so it has to begin anew. A
  // text without brackets is whole at once.
  expect(brackets.take('[')).toBe(false)
  expect(brackets.take('42')).toBe(true)
})
