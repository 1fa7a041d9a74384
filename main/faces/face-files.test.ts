/*
 * Checks how a face is laid out, how its drawing ends, and what `FaceFiles` leaves on the disk.
 * The fake layer lets a test advance the clock, replace the painting through `onDraw` and count
 * the drawings under way, while the face files are real ones.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createFakeLayer } from '@quendal/window-layer/fake'
import { describe, expect, onTestFinished, test } from 'vitest'
import { FaceDrawingEnded } from '.'
import { faceSquare } from './drawings'
import { faceWorld } from './testing/face-world'

const KEY = 'app-a'
/**
 * The text sets the two signatures apart, and the width tells for which box the markup was made.
 */
const FIRST = (size: number) => `<svg width="${size}">first</svg>`
const SECOND = (size: number) => `<svg width="${size}">second</svg>`

function setUp() {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  return { fake, ...faceWorld(fake.layer) }
}

// In the first row the window's height is the least of 1200, 800 and 1024. The box is 800 × 0.8 /
// 0.92 = 695.7, rounded to 696, and half of the remaining 104 px is the offset. In the last row a
// height of 3 is raised to the least square of 16.
test.each([
  [1200, 800, 1024, 0.8, { square: 800, box: 696, offset: 52 }],
  [1200, 800, 256, 0.92, { square: 256, box: 256, offset: 0 }],
  [900, 3, 256, 0.92, { square: 16, box: 16, offset: 0 }],
])('a window of %d × %d draws %d px with a share of %d in %j', (width, height, side, share, square) => {
  expect(faceSquare({ width, height }, side, share)).toEqual(square)
})

describe('a drawing that paints nothing', () => {
  type World = ReturnType<typeof setUp>

  test.each<[string, (world: World) => unknown, Error]>([
    ['its window closes', ({ window }) => window.close(), new FaceDrawingEnded()],
    ['the application quits', ({ endFaceDrawings }) => endFaceDrawings(), new FaceDrawingEnded()],
    [
      '5 s are over',
      ({ fake }) => fake.clock.advance(5000),
      new Error('company-app: the face did not draw within 5 s'),
    ],
  ])('ends when %s, and leaves no view', async (_, happen, error) => {
    const world = setUp()
    world.fake.onDraw = () => null
    // The expectation is attached before anything ends the drawing, so that the rejection never
    // goes unhandled.
    const ended = expect(world.drawSvg(world.window, FIRST, 256)).rejects.toEqual(error)
    // Without this wait the event could come before there is a view to take down.
    await expect.poll(() => world.fake.counts().drawings).toBe(1)
    await happen(world)
    await ended
    await expect.poll(() => world.fake.counts().drawings).toBe(0)
  })
})

test('nothing is drawn on a window that is gone, nor once the quit has begun', async () => {
  const { fake, window, drawSvg, endFaceDrawings } = setUp()
  const gone = fake.layer.windows.create({ title: 'Gone' })
  gone.destroy()
  await expect(drawSvg(gone, FIRST, 256)).rejects.toThrow(FaceDrawingEnded)
  // This has to follow the check of the destroyed window: once the quit has begun, every drawing
  // is refused, whatever its window.
  endFaceDrawings()
  await expect(drawSvg(window, FIRST, 256)).rejects.toThrow(FaceDrawingEnded)
  await fake.quiet()
  expect(fake.drawings).toEqual([])
})

describe('face files', () => {
  test('are current for the face they were drawn from, while all three are there', async () => {
    const { fake, window, files, folder } = setUp()
    const sideOf = (png: Uint8Array) => fake.layer.pictures.decode(png)?.width
    expect({ has: files.has(KEY), current: files.current(KEY, FIRST), menuIcon: files.menuIcon(KEY) }).toEqual({
      has: false,
      current: false,
      menuIcon: undefined,
    })

    await files.write(window, KEY, FIRST)
    expect(readdirSync(folder).sort()).toEqual(['app-a-face-mac.png', 'app-a-face.png', 'app-a-face.sig'])
    expect([files.file(KEY), files.macFile(KEY)].map((file) => sideOf(readFileSync(file)))).toEqual([256, 1024])
    // The mac face is drawn last. Its box of 696 px at 52 px belongs to a square of 800 px, which
    // is only then scaled to 1024.
    expect(fake.drawings.at(-1)?.markup).toContain('left:52px;top:52px;width:696px;height:696px"><svg width="696">')
    const menuIcon = files.menuIcon(KEY)
    expect({ side: sideOf(Buffer.from(menuIcon?.png ?? '', 'base64')), scaleFactor: menuIcon?.scaleFactor }).toEqual({
      side: 32,
      scaleFactor: 2,
    })

    expect({ first: files.current(KEY, FIRST), second: files.current(KEY, SECOND) }).toEqual({
      first: true,
      second: false,
    })
    // Each file is put back before the next one goes, so that exactly one is absent at each check.
    for (const file of files.files(KEY)) {
      const content = readFileSync(file)
      rmSync(file)
      expect(files.current(KEY, FIRST)).toBe(false)
      writeFileSync(file, content)
    }
  })

  test('stay as they were when the second drawing fails', async () => {
    const { fake, window, files } = setUp()
    const contents = () => files.files(KEY).map((file) => readFileSync(file, 'base64'))
    await files.write(window, KEY, FIRST)
    const before = contents()
    const paint = fake.onDraw
    // The face of 256 px still paints and only the larger mac face fails. `write` makes both
    // drawings before it touches a file, so the old three must survive.
    fake.onDraw = (drawing) => {
      if (drawing.size.width > 256) throw new Error('no paint')
      return paint(drawing)
    }
    await expect(files.write(window, KEY, SECOND)).rejects.toThrow('no paint')
    expect(contents()).toEqual(before)
  })

  test('match no face when the writing stops halfway', async () => {
    const { window, files } = setUp()
    await files.write(window, KEY, FIRST)
    // A folder in the way of the temporary file makes the mac face's write fail. By then the
    // signature is gone and the first picture replaced, while the old mac face is still there:
    // `has` holds, but no face counts as current.
    mkdirSync(`${files.macFile(KEY)}.tmp`)
    await expect(files.write(window, KEY, SECOND)).rejects.toThrow()
    expect({ has: files.has(KEY), exists: existsSync(files.signatureFile(KEY)) }).toEqual({ has: true, exists: false })
  })
})
