/*
 * Measures how reading time grows when an answer gets ten times as long. Each benchmark divides
 * the longer time by the shorter, so work in proportion to the text comes out near 10x, and
 * repeated rereading well above it.
 */
import { benchmark, timeOf } from '@quendal/testing/benchmark'
import { proseOutsideEmbeddedShapes } from './flattening'
import { IncrementalJsonExtractor } from './growing-json'

const NUMBERS = 20_000
const PIECES = 2000

/** Lets an object of numbers arrive in pieces, and reads it once in the end. */
function arrive(times: number) {
  const members = Array.from({ length: NUMBERS * times }, (_, at) => `"n${at}": ${at}`)
  const text = `\`\`\`json\n{${members.join(', ')}}\n\`\`\``
  // Text and number of pieces grow together, which keeps a piece about the same length in both
  // runs.
  const length = Math.ceil(text.length / (PIECES * times))
  return () => {
    const extractor = new IncrementalJsonExtractor()
    for (let at = 0; at < text.length; at += length) extractor.append(text.slice(at, at + length))
    return extractor.getState().results[0]?.value
  }
}

benchmark('JSON in an answer that arrives', async (row) => {
  const [once, tenTimes] = [await timeOf(arrive(1)), await timeOf(arrive(10))]
  row(
    'ten times the text and pieces of an object of 20,000 numbers',
    `${(tenTimes / once).toFixed(1)}x the time`,
    '10x',
  )
})

benchmark('An answer full of tags that nothing closes', async (row) => {
  // Neither tag is ever closed, so a search for the closing tag that starts afresh at each opening
  // one would show here.
  const read = (times: number) => () => proseOutsideEmbeddedShapes('<step>One <b>two '.repeat(20_000 * times))
  const [once, tenTimes] = [await timeOf(read(1)), await timeOf(read(10))]
  row('ten times the text', `${(tenTimes / once).toFixed(1)}x the time`, '10x')
})
