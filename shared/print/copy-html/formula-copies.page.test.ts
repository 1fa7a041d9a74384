import { expect, test } from 'vitest'
import { createMarkdownHtmlEngine } from '.'

test('a formatted copy has a picture of a formula that letters would change', async () => {
  const engine = createMarkdownHtmlEngine()
  const html = engine.fragment(await engine.parse('All $\\binom nk$'), { skin: 'inline' })
  const { src, alt, width, height } = new DOMParser().parseFromString(html, 'text/html').images[0] ?? new Image()
  expect([alt, width > 10, height > 10]).toEqual(['\\binom nk', true, true])
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  const canvas = Object.assign(document.createElement('canvas'), {
    width: picture.naturalWidth,
    height: picture.naturalHeight,
  })
  const brush = canvas.getContext('2d')
  brush?.drawImage(picture, 0, 0)
  const pixels = brush?.getImageData(0, 0, canvas.width, canvas.height).data ?? []
  expect(Array.from(pixels).some((value, index) => index % 4 === 3 && value === 255)).toBe(true)
})

test('a formula that names a vast size for itself is a picture of few pixels', async () => {
  const engine = createMarkdownHtmlEngine()
  const html = engine.fragment(await engine.parse('All $\\binom nk \\rule{200em}{200em}$'), { skin: 'inline' })
  const { src } = new DOMParser().parseFromString(html, 'text/html').images[0] ?? new Image()
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  expect(picture.naturalWidth * picture.naturalHeight).toBeLessThan(5_000_000)
})
