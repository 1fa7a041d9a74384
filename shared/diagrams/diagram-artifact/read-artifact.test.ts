/*
 * Checks which diagram, if any, comes out of an artifact's sources, told by its title, and which
 * words of the boxes an outline keeps.
 */
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { expect, test } from 'vitest'
import { diagramOfArtifact, outlineOf } from './read-artifact'

const DIAGRAM = { title: 'Rivers', nodes: [{ id: 'a' }] }
const TEXT = JSON.stringify(DIAGRAM)

test.for<[string, ArtifactProps, string | undefined]>([
  ['a text', { raw: TEXT }, 'Rivers'],
  ['a text that still arrives', { raw: TEXT, isStreamActive: true }, undefined],
  [
    'a value of the server, while the text arrives',
    { serverData: DIAGRAM, raw: '{"no', isStreamActive: true },
    'Rivers',
  ],
  ['a wrapped value', { data: { diagram: DIAGRAM } }, 'Rivers'],
  ['a text that holds no diagram', { raw: 'Hello' }, undefined],
  ['a value without boxes', { serverData: { title: 'Rivers' } }, undefined],
])('%s', ([, props, title]) => {
  expect(diagramOfArtifact(props)?.title).toBe(title)
})

test('an outline says what the drawing does not', () => {
  // ' Order ' is trimmed and stands in for a missing label, and the blank description of 'Paid' is
  // no note. The last three have neither label nor note and give no entry.
  const nodes = [{ title: ' Order ', details: 'By post' }, { label: 'Paid', description: ' ' }, { id: 'c' }, null, []]
  expect(outlineOf({ nodes })).toEqual([
    { label: 'Order', notes: ['By post'] },
    { label: 'Paid', notes: [] },
  ])
  // Labels alone make no outline: at least one box needs a note.
  expect(outlineOf({ nodes: [{ label: 'Paid' }] })).toEqual([])
  expect(outlineOf({ nodes: 'none' })).toEqual([])
})
