/*
 * Draws faces and other pictures with the layer that `side.start()` gives, and judges them by
 * single pixels of the decoded result. The first test goes through the face files on the disk and
 * ends with the quit, which refuses later drawings; the second goes through `pictureRedrawer`.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { Transformer } from '@napi-rs/image'
import { realSide } from '@quendal/window-layer/testing/real-side'
import { expect, onTestFinished, test } from 'vitest'
import { FaceDrawingEnded, type FaceSubject, faceSvg, pictureRedrawer } from '.'
import { pictureAddress } from './app-pictures'
import { faceWorld } from './testing/face-world'
import { pixelAt, plain, RED } from './testing/plain-pictures'

const side = realSide()
const WHITE = [255, 255, 255, 255]

async function setUp() {
  const { layer } = await side.start()
  // A busy machine can take longer to start the engine than a face is given.
  const patient = { ...layer, clock: { ...layer.clock, after: () => () => {} } }
  return { pictures: layer.pictures, ...faceWorld(patient) }
}

test('faces come out of the engine whole, with their pictures, on a transparent ground', async () => {
  const { pictures, window, files, drawSvg, endFaceDrawings } = await setUp()
  // `files` lists the face, the mac face and the signature in that order, so the first two results
  // are the bitmaps.
  const drawn = async (subject: FaceSubject) => {
    await files.write(window, 'app-a', (size) => faceSvg(subject, size))
    const [face = null, mac = null] = files.files('app-a').map((file) => pictures.decode(readFileSync(file)))
    return { face, mac }
  }

  const initials = await drawn({ name: 'Acme' })
  // The tile fills 0.92 of 256 px, which leaves 10.24 px on either side: 8 is outside it and 12
  // inside.
  expect([8, 12, 243, 247].map((x) => pixelAt(initials.face, x, 128)[3])).toEqual([0, 255, 255, 0])
  expect([96, 108, 915, 927].map((y) => pixelAt(initials.mac, 512, y)[3])).toEqual([0, 255, 255, 0])
  expect(pixelAt(initials.face, 128, 30)).toEqual([0x97, 0x49, 0xd7, 255])

  // Four times as wide as high, the picture takes the tile's full 235.5 px in width but only 58.9
  // px in height, from about y 99 to 157. So y 128 is red, and y 60 shows the white tile.
  const wide = await drawn({ name: 'Wide', kind: 'page', picture: pictureAddress(plain(400, 100).webpLosslessSync()) })
  expect([pixelAt(wide.face, 60, 128), pixelAt(wide.face, 60, 60)]).toEqual([RED, WHITE])
  expect(pixelAt(wide.face, 198, 155)).not.toEqual(WHITE)

  // Not awaited yet: `drawSvg` registers the drawing before its first wait, so the quit on the
  // next line finds it.
  const ended = drawSvg(window, (size) => faceSvg({ name: 'Late' }, size), 256)
  endFaceDrawings()
  await expect(ended).rejects.toThrow(FaceDrawingEnded)
})

test('a WebP of 2 MiB is drawn, and a hostile SVG runs and loads nothing', async () => {
  const { pictures, drawSvg } = await setUp()
  const redraw = pictureRedrawer(drawSvg)
  // Random colours hardly compress, and 830 × 830 × 3 bytes of them are 2,066,700. Every fourth
  // byte is the alpha, made opaque for the corner check below.
  const noise = randomBytes(830 * 830 * 4).map((byte, at) => (at % 4 === 3 ? 255 : byte))
  const webp = Transformer.fromRgbaPixels(noise, 830, 830).webpLosslessSync()
  expect(webp.length).toBeGreaterThan(2_000_000)
  const large = pictures.decode(await redraw(webp, 'webp'))
  expect([pixelAt(large, 1, 1)[3], pixelAt(large, 254, 254)[3]]).toEqual([255, 255])

  let visits = 0
  const server = createServer((socket) => {
    visits++
    socket.destroy()
  })
  onTestFinished(() => void server.close())
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const spy = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  // Four of these ways lead to the server and would raise `visits`. The script needs no network,
  // but would turn the ground blue, which the middle pixel would show.
  const hostile = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9" onload="fetch('${spy}')">
    <style>@import url("${spy}");</style><rect id="ground" width="9" height="9" fill="red"/>
    <image href="${spy}" width="1" height="1"/>
    <foreignObject width="1" height="1"><iframe xmlns="http://www.w3.org/1999/xhtml" src="${spy}"/></foreignObject>
    <script>document.getElementById('ground').setAttribute('fill', 'blue')</script></svg>`
  const tamed = pictures.decode(await redraw(Buffer.from(hostile), 'svg'))
  expect({ pixel: pixelAt(tamed, 128, 128), visits }).toEqual({ pixel: RED, visits: 0 })
})
