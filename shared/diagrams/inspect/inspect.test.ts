/*
 * Checks the counts and the wording that come of a set of measurements, each time starting from
 * `NOTHING`, which holds no faults.
 */
import { expect, test } from 'vitest'
import type { Measurements } from '../measure'
import { inspectionPayload } from './payload'
import { inspectionSummaryText, listMeasuredIssues, summarizeMeasurements } from './summary'

const NOTHING: Measurements = {
  text: [],
  contrast: [],
  overlaps: [],
  outOfBounds: [],
  crossings: [],
  labelOnLine: [],
  consoleErrors: [],
  box: { w: 800, h: 400 },
  viewport: { w: 1200, h: 900 },
  theme: 'dark',
}

test('a text with two faults counts once, and one without a size is not tiny', () => {
  const summary = summarizeMeasurements({
    ...NOTHING,
    text: [
      { id: 'a', clipped: true, truncated: true, px: 12 },
      { id: 'b', clipped: false, truncated: false, px: 7 },
      { id: 'c', clipped: false, truncated: false, px: 0 },
    ],
    contrast: [{ id: 'a', ratio: 4.4 }],
  })
  // a is both clipped and truncated but adds 1, its contrast of 4.4 adds 1, and b at 7 px adds 1,
  // so the total is 3. The line names clipped and truncated apart, so its numbers add up to 4.
  expect([summary.total, listMeasuredIssues(summary)]).toEqual([
    3,
    '1 clipped (a), 1 truncated, 1 tiny text, 1 below 4.5:1 contrast',
  ])
})

test('a summary in words', () => {
  expect(inspectionSummaryText(NOTHING, [], false)).toBe(
    'Layout check: verified. Measured: 0. Rendered 800x400 px in a 1200x900 viewport, dark theme. No screenshot is attached.',
  )
})

test('the copied text holds what was measured, and the code in a fence that it can not end', () => {
  const inspection = { png: null, measurements: NOTHING, image: { width: 1, height: 1, pixelRatio: 1 } }
  const { text } = inspectionPayload(inspection, { title: 'Team', source: 'a ``` b' })
  expect(text).toContain('<copied>Inspection of Team</copied>')
  // The code holds three backticks, so its fence takes four. No language was given, hence tsx.
  expect(text).toContain('<source language="tsx">\n````tsx\na ``` b\n````\n</source>')
})
