/*
 * Checks that a host's own settings win over a preset's.
 */
import { expect, test } from 'vitest'
import { applyTablePreset } from './table-presets'

const PRESETS = { picker: { settings: { pageSize: 10, zebra: true }, toolbar: { title: 'Pick', columns: false } } }
/**
 * The undefined columns entry counts as left out, so the preset's false takes its place.
 */
const TABLE = { columns: [], getRowId: String, pageSize: 50, toolbar: { title: 'Clients', columns: undefined } }

test('a preset fills in what the host left out', () => {
  expect(applyTablePreset({ ...TABLE, preset: 'picker' }, PRESETS)).toMatchObject({
    pageSize: 50,
    zebra: true,
    toolbar: { title: 'Clients', columns: false },
  })
  // Every object inherits a constructor, which must not pass for a preset.
  const unknown = { ...TABLE, preset: 'constructor' }
  expect(applyTablePreset(unknown, PRESETS)).toBe(unknown)
})
