/*
 * Counts how often `DrawnPictures` has to call its drawing function, with real files in a
 * temporary folder. Each `start` makes a new instance over the same folder, so a drawing spared by
 * an earlier start was spared by the disk.
 */
import { readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { pictures } from '@quendal/window-layer/pictures'
import { expect, test, vi } from 'vitest'
import { DrawnPictures, MOST_DRAWINGS } from './drawn-pictures'

/**
 * It has to be a PNG that decodes, since a stored file that does not is drawn again.
 */
const PNG = Buffer.from(pictures.fromPixels({ width: 2, height: 2 }, new Uint8Array(16).fill(255)).toPng())
const logo = Buffer.from('<svg id="logo"/>')

function setUp() {
  const folder = join(temporaryFolder(), 'drawn')
  const draw = vi.fn(async () => PNG)
  /** Answers how many drawings it took. */
  async function start(...drawn: readonly Buffer[]): Promise<number> {
    draw.mockClear()
    const run = new DrawnPictures(folder, pictures, draw)
    for (const bytes of drawn) expect(Buffer.from(await run.draw(bytes, 'svg'))).toEqual(PNG)
    return draw.mock.calls.length
  }
  return { folder, start, draw }
}

test('a picture is drawn once for all starts, and again when it has changed, was cut off or is forgotten', async () => {
  const { folder, start, draw } = setUp()
  expect([await start(logo, logo), await start(logo), await start(Buffer.from('<svg id="new"/>'))]).toEqual([1, 0, 1])
  // The first 40 bytes hold the PNG's signature and header but not its pixels, so the file does
  // not decode and a new drawing replaces it.
  for (const name of readdirSync(folder)) writeFileSync(join(folder, name), PNG.subarray(0, 40))
  expect([await start(logo), await start(logo)]).toEqual([1, 0])
  new DrawnPictures(folder, pictures, draw).forget()
  expect(await start(logo)).toBe(1)
})

test('where it cannot be stored, it is shown all the same', async () => {
  const { folder, start } = setUp()
  // With a file where the folder should be, reading and storing both fail, so each start draws
  // anew.
  writeFileSync(folder, 'in the way')
  expect([await start(logo), await start(logo)]).toEqual([1, 1])
})

test('the oldest drawings make room', async () => {
  const { folder, start } = setUp()
  // Room is made after each stored drawing, so 202 different pictures push out two.
  await start(...Array.from({ length: MOST_DRAWINGS + 2 }, (_, at) => Buffer.from(`<svg id="${at}"/>`)))
  expect(readdirSync(folder)).toHaveLength(MOST_DRAWINGS)
})
