import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { crc32 } from 'node:zlib'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { pictures } from '@quendal/window-layer/pictures'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { AppFaces, type AppFacesHost, faceAddress, faceSvg, type ReadPicture } from '.'
import { standInColor } from './face-svg'
import { pixelAt, plain, RED } from './testing/plain-pictures'

const ICON = 'https://apps.example/icon'
const PNG = plain(32, 32).pngSync()
const LETTERS = plain(32, 32, [26, 21, 27, 255]).pngSync()

const REDRAWN = plain(64, 64).pngSync()

const addressOf = (bytes: Buffer) => `data:image/png;base64,${bytes.toString('base64')}`

function setUp(answer: AppFacesHost['read'] = async () => ({ bytes: PNG })) {
  const host = { read: vi.fn(answer), onProblem: vi.fn(), pictures, redraw: vi.fn(async () => REDRAWN) }
  return { ...host, faces: new AppFaces(host) }
}

function claimingSide(side: number): Buffer {
  const png = Buffer.from(PNG)
  for (const at of [16, 20]) png.writeUInt32BE(side, at)
  png.writeUInt32BE(crc32(png.subarray(12, 29)), 29)
  return png
}

describe('a face', () => {
  test('without a picture is the tile of its kind, or initials on the colour of its name', () => {
    expect(faceSvg({ name: 'Sales', kind: 'page' }, 40)).toMatch(
      /^<svg data-kind-face="dashboards" xmlns.* width="40".* aria-label="Sales".*id="face--dashboards-lumen-bg"/,
    )
    for (const kind of ['company', 'Page', 'constructor', null]) {
      expect(faceSvg({ name: 'Acme', kind })).toMatch(/width="96".*data-stand-in.*fill="#9749D7".*>Ac</)
    }
    expect(standInColor(' ACME ')).toBe('#9749D7')
  })

  test('with a picture has the badge of its kind, and nothing can break out of its attributes', () => {
    const face = faceSvg({ name: '"A" <&>', kind: 'workspace', picture: 'x"y' })
    expect(face).toContain('aria-label="&#34;A&#34; &#60;&#38;&#62;" data-face="picture"')
    expect(face).toContain(
      '<image href="x&#34;y" x="4" y="4" width="92" height="92" preserveAspectRatio="xMidYMid meet"',
    )
    expect(face).toMatch(
      /rx="13" fill="#FFFFFF"\/><svg x="57" y="57" data-kind-badge="organizations" xmlns.*width="41"/,
    )
    expect(faceSvg({ name: 'A', kind: 'portal', picture: 'x' })).not.toContain('badge')
  })

  test.each([{}, { kind: 'applet' }, { picture: 'x' }])('%j is valid whatever its name holds', (subject) => {
    const face = decodeURIComponent(faceAddress({ name: 'a\ud83d\u0001\uffff\t😀 $&', ...subject }))
    expect(face).toContain('aria-label="a\ufffd\t😀 $&')
  })
})

describe('pictures', () => {
  test.each<[string, ReadPicture, boolean]>([
    ['a PNG', { bytes: PNG }, true],
    ['a JPEG', { bytes: plain(32, 32).jpegSync() }, true],
    ['a lossless WebP', { bytes: plain(32, 16).webpLosslessSync() }, true],
    ['a lossy WebP', { bytes: plain(32, 16).webpSync(80) }, true],
    ['a see-through WebP', { bytes: plain(32, 16, [255, 0, 0, 99]).webpSync(80) }, true],
    ['dark corners', { bytes: LETTERS }, false],
    ['dark corners, called a picture', { bytes: LETTERS, header: 'picture' }, true],
    ['one called a mark', { bytes: PNG, header: 'mark' }, false],
    ['a placeholder', { bytes: plain(15, 32).pngSync(), header: 'picture' }, false],
    ['a damaged file', { bytes: PNG.subarray(0, 40) }, false],
  ])('%s is read once, and is no problem', async (_, answer, shown) => {
    const { faces, read, onProblem } = setUp(async () => answer)
    const picture = shown ? addressOf(Buffer.from(answer.bytes)) : null
    expect(await Promise.all([faces.picture(ICON), faces.picture(ICON)])).toEqual([picture, picture])
    expect({ pictureNow: faces.pictureNow(ICON), picture: await faces.picture(ICON) }).toEqual({
      pictureNow: picture,
      picture,
    })
    expect({ read: read.mock.calls, onProblem: onProblem.mock.calls }).toEqual({ read: [[ICON]], onProblem: [] })
  })

  test.each([
    ['svg', Buffer.from('<svg xmlns="http://www.w3.org/2000/svg"/>')],
    ['gif', Buffer.from('GIF89a')],
    ['png', claimingSide(2049)],
  ])(
    'a picture that only the engine draws, or draws sooner (%s), is redrawn to be shown and stored',
    async (kind, bytes) => {
      const { faces, redraw } = setUp(async () => ({ bytes }))
      expect([await faces.picture(ICON), await faces.pngOf(ICON)]).toEqual([addressOf(REDRAWN), REDRAWN])
      expect(redraw).toHaveBeenCalledWith(bytes, kind)
    },
  )

  test('the picture of an app that is opened is read anew, and shows wherever the app does', async () => {
    const { faces, read } = setUp()
    faces.onArrived = vi.fn()
    await faces.picture(ICON)
    expect(await faces.pngOf(ICON)).toEqual(PNG)
    expect(faces.onArrived).not.toHaveBeenCalled()

    const newer = plain(16, 32)
    read.mockResolvedValueOnce({ bytes: newer.webpLosslessSync() })
    expect(pictures.decode(await faces.pngOf(ICON))).toMatchObject({ width: 16, height: 32 })
    expect(faces.onArrived).toHaveBeenCalledOnce()
    expect(faces.pictureNow(ICON)).toBe(addressOf(newer.webpLosslessSync()))

    read.mockResolvedValueOnce({ bytes: Buffer.from('RIFF') })
    await expect(faces.pngOf(ICON)).rejects.toThrow('the icon is not a picture (PNG, WebP, JPEG, GIF or SVG)')
  })

  test('a tiny file of a huge picture is neither decoded nor stored, since it would hold up every window', async () => {
    const decode = vi.spyOn(pictures, 'decode')
    onTestFinished(() => decode.mockRestore())
    const { faces, redraw } = setUp(async () => ({ bytes: claimingSide(4097) }))
    expect(await faces.picture(ICON)).toBeNull()
    await expect(faces.pngOf(ICON)).rejects.toThrow('not a picture')
    expect([decode.mock.calls, redraw.mock.calls]).toEqual([[], []])
  })

  test('only https is read', async () => {
    const { faces, read } = setUp()
    expect({
      picture: await faces.picture('http://apps.example/icon'),
      ofFile: faces.pictureNow('file:///a.png'),
      ofNothing: faces.pictureNow(null),
    }).toEqual({ picture: null, ofFile: null, ofNothing: null })
    expect(read).not.toHaveBeenCalled()
  })

  test.each<[string, AppFacesHost['read']]>([
    ['answered 503', () => Promise.reject(new Error('answered 503'))],
    ['answered a web page, not a picture', async () => ({ bytes: Buffer.from('\n<!doctype html><p>Sign in') })],
  ])('a read that %s is told once and tried again', async (message, failing) => {
    const { faces, read, onProblem } = setUp()
    read.mockImplementationOnce(failing)
    faces.onArrived = vi.fn()
    const app = { name: 'Acme', icon: ICON }
    expect({ faceNow: faces.faceNow(app), face: await faces.face(app) }).toEqual({
      faceNow: faceAddress(app),
      face: faceAddress(app),
    })
    expect(onProblem.mock.calls).toEqual([[`${ICON}: ${message}`]])
    expect(await faces.picture(ICON)).toBe(addressOf(PNG))
    expect(faces.onArrived).not.toHaveBeenCalled()
  })

  test('a face can be drawn at once, and is told of when its picture arrives', async () => {
    const slow = Promise.withResolvers<ReadPicture>()
    const { faces } = setUp(() => slow.promise)
    const arrived = new Promise<void>((resolve) => {
      faces.onArrived = resolve
    })
    const app = { name: 'picture-slot', kind: 'applet', icon: ICON }
    expect(faces.faceNow(app)).toBe(faceAddress(app))
    slow.resolve({ bytes: PNG })
    await arrived
    for (const size of [96, 40, 96]) {
      expect(faces.faceNow(app, size)).toBe(faceAddress({ ...app, picture: addressOf(PNG) }, size))
    }
  })
})

describe('a picture on disk', () => {
  function kept(bytes: Uint8Array): string {
    const file = join(temporaryFolder(), 'kept.png')
    writeFileSync(file, bytes)
    return file
  }

  test('that is wide keeps its shape', () => {
    const { picture } = setUp().faces.subjectFromFile({ name: 'Acme' }, kept(plain(400, 100).pngSync()))
    const square = pictures.decode(Buffer.from(picture?.split(',')[1] ?? '', 'base64'))
    expect(square).toMatchObject({ width: 128, height: 128 })
    expect([47, 48, 79, 80].map((y) => pixelAt(square, 0, y))).toEqual([[0, 0, 0, 0], RED, RED, [0, 0, 0, 0]])
  })

  test('stands in until the one at the address has come', async () => {
    const { faces } = setUp(async () => ({ bytes: REDRAWN }))
    const [app, file] = [{ name: 'Acme', icon: ICON }, kept(PNG)]
    expect(faces.faceWithStored(app, file)).toBe(faces.faceFromFile(app, file))
    await faces.picture(ICON)
    expect(faces.faceWithStored(app, file)).toBe(faceAddress({ ...app, picture: addressOf(REDRAWN) }))
  })

  test('that is missing, empty or the drawn letters is none', () => {
    const app = { name: 'Acme', kind: 'page' }
    for (const file of [null, join(temporaryFolder(), 'gone.png'), kept(new Uint8Array()), kept(LETTERS)]) {
      expect(setUp().faces.faceFromFile(app, file, 40)).toBe(faceAddress(app, 40))
    }
  })
})
