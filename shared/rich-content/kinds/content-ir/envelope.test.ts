/*
 * Tests fingerprints, the making, reusing and reading of envelopes, and the report on blank kinds.
 * Envelopes are checked both ways: one made from a value is matched against its text, and odd ones
 * are read from metadata. The last test leans on state that outlives a single call, so its steps
 * build on each other.
 */
import { kindOfValue } from '@quendal/rich-content/kind-key'
import { afterEach, expect, test, vi } from 'vitest'
import { type IrEnvelope, irEnvelopeFromValue, isEmptyResidue, readIrEnvelope, reuseIrEnvelope } from './envelope'
import { Fingerprinter, irFingerprint } from './fingerprint'

afterEach(() => vi.restoreAllMocks())

test('a fingerprint is that of the whole text, in whatever pieces it comes', () => {
  const fingerprinter = new Fingerprinter()
  for (const piece of ['a', '', 'bc']) fingerprinter.push(piece)
  expect([fingerprinter.current(), irFingerprint('abc'), irFingerprint('')]).toEqual([
    '3-7aigaz1go6xxp',
    '3-7aigaz1go6xxp',
    '0-ztntfp9zloz',
  ])
})

test('a whole value gets an envelope, which is used again for the text that it was made from', () => {
  const envelope = irEnvelopeFromValue({ b: 1, __kind: 'quiz' }, 'quiz')
  // The fingerprint is that of the JSON text, so member order counts: `b` stands before the kind
  // in both.
  expect(envelope).toEqual({
    v: 1,
    engine: 'fe-kind-parser',
    fingerprint: irFingerprint('{"b":1,"__kind":"quiz"}'),
    root: {
      role: 'structured',
      kind: 'quiz',
      kindState: 'resolved',
      discriminator: { format: 'json', key: '__kind' },
      path: [],
      status: 'complete',
      value: { b: 1, __kind: 'quiz' },
      residue: null,
    },
  })
  expect(reuseIrEnvelope('{"b":1,"__kind":"quiz"}', envelope)).toBe(envelope)
  expect(reuseIrEnvelope('{"b":2,"__kind":"quiz"}', envelope)).toBeNull()
})

/**
 * Lacks a kind and a value and has an unknown state, yet is accepted, since little below the root
 * is looked at.
 */
const odd = { v: 1, engine: 'x', fingerprint: 'y', root: { role: 'structured', kindState: 'z' } } as unknown

test.for<[unknown, boolean]>([
  [{ __ir: odd }, true],
  [{ __ir: { ...(odd as IrEnvelope), v: 2 } }, false],
  [{ __ir: { ...(odd as IrEnvelope), fingerprint: 1 } }, false],
  [{ __ir: { ...(odd as IrEnvelope), root: { role: 'prose' } } }, false],
  [{ __ir: { ...(odd as IrEnvelope), root: null } }, false],
  [undefined, false],
  ['__ir', false],
])('the metadata %j holds an envelope: %s', ([metadata, holds]) => {
  expect(readIrEnvelope(metadata) !== null).toBe(holds)
})

test('a residue without any member is empty', () => {
  expect(isEmptyResidue({ extra: {}, optionalMissing: [], notices: null })).toBe(true)
  expect(isEmptyResidue({ extra: { a: undefined }, optionalMissing: null, notices: null })).toBe(false)
})

test('a blank kind is told once for each shape, up to fifty', () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect([{ __kind: 'a' }, { __kind: 1 }, {}, null, [], 'a'].map(kindOfValue)).toEqual([
    'a',
    null,
    null,
    null,
    null,
    null,
  ])
  // Has 14 members, of which the message names twelve. The second call passes a copy, so it is the
  // content and not the object's identity that keeps it from being told again.
  const value = { __kind: '', id: 7, slug: 'x'.repeat(65), list: [], none: null, ...letters(9) }
  expect([kindOfValue(value), kindOfValue({ ...value })]).toEqual(['', ''])
  expect(told.mock.calls).toEqual([
    [
      'BLANK __kind: content-ir rule 31 @',
      'read',
      'keys=[__kind,id,slug,list,none,k0,k1,k2,k3,k4,k5,k6,…] id=7 shape=14:snsansssssssss',
    ],
  ])
  // The ids differ, so each object counts as new. One report was made above, so 49 of these 60 get
  // through.
  for (let index = 0; index < 60; index++) kindOfValue({ __kind: '', id: index })
  expect(told).toHaveBeenCalledTimes(50)
})

const letters = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, index) => [`k${index}`, 'a']))
