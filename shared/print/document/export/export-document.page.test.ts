import { expect, test } from 'vitest'
import { PICTURE } from '../testing/long-document'
import { exportDocument } from './export-document'

/** A picture as a browser writes it. */
async function drawn(type: string): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 20 })
  canvas.getContext('2d')?.fillRect(0, 0, 20, 20)
  return canvas.toDataURL(type)
}

/** A photo with camera notes that say it lies on its side. */
async function turnedPhoto(): Promise<string> {
  const [head = '', data = ''] = (await drawn('image/jpeg')).split(',')
  const notes =
    '\u00ff\u00e1\u0000\u0022Exif\0\0MM\0*\0\0\0\u0008\0\u0001\u0001\u0012\0\u0003\0\0\0\u0001\0\u0006\0\0\0\0\0\0'
  const photo = atob(data)
  return `${head},${btoa(photo.slice(0, 2) + notes + photo.slice(2))}`
}

const GIF = 'data:image/gif;base64,R0lGODlhAQABAIAAAAUEBAAAACwAAAAAAQABAAACAkQBADs='

const DRAWING = `data:image/svg+xml;base64,${btoa('<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg" width="30" height="10"><path d="M0 0h9v9z"/></svg>')}`

/** More than any computer writes before it first tells how far it is. */
const BOOK = Array.from({ length: 100 }, (_, chapter) => `# Chapter ${chapter}\n\n${'The tide rises. '.repeat(300)}`)

test('a book is written beside the page, which hears how far it is and can stop it', async () => {
  const stopping = new AbortController()
  const pages: number[] = []
  const writing = exportDocument(BOOK.join('\n\n'), 'pdf', {
    signal: stopping.signal,
    onPage(page) {
      pages.push(page)
      stopping.abort()
    },
  })
  await expect(writing).rejects.toThrow(expect.objectContaining({ name: 'AbortError' }))
  expect(pages).toEqual([expect.any(Number)])
})

test('a page writes all files, with pictures of every kind', async () => {
  const text = `# One\n\n![Turned](${await turnedPhoto()})\n\n![Moving](${GIF})\n\n![Cut off](${PICTURE.slice(0, -24)})\n\n![Drawn](${DRAWING})`
  const start = async (format: 'pdf' | 'docx' | 'epub') => {
    const { bytes, notices } = await exportDocument(text, format)
    return { head: String.fromCharCode(...bytes.slice(0, 4)), notices: notices.map(({ code }) => code), bytes }
  }
  const pdf = await start('pdf')
  expect(pdf.head).toBe('%PDF')
  const written = new TextDecoder('latin1').decode(pdf.bytes)
  // Upright, the photo is higher than wide.
  expect(written).toMatch(/\/Width 20\s+\/Height 40/)
  // A drawing has twice the pixels, to be sharp on paper.
  expect(written).toMatch(/\/Width 60\s+\/Height 20/)
  expect(pdf.notices).toEqual([])
  for (const format of ['docx', 'epub'] as const) expect((await start(format)).head).toBe('PK\u0003\u0004')
})

test('a drawing that names a vast size for itself takes no more pixels than fill a sheet', async () => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="8000" height="8000"><path d="M0 0h9v9z"/></svg>`
  const { bytes } = await exportDocument(`![Vast](data:image/svg+xml;base64,${btoa(drawing)})`, 'pdf')
  expect(new TextDecoder('latin1').decode(bytes)).toMatch(/\/Width 4096\s+\/Height 4096/)
})
