import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { buildZip, readWorkbookBytes, readZip, writeWorkbookBytes } from '.'

const range = (s: [number, number], e: [number, number]) => ({ s: { r: s[0], c: s[1] }, e: { r: e[0], c: e[1] } })

test('a written workbook reads back', async () => {
  const merges = [range([0, 0], [0, 1]), range([0, 1], [1, 1]), range([2, 2], [2, 2])]
  const rows = [
    ['Plan', null],
    ['a', 'b'],
    [
      { v: 0.5, z: '0%' },
      { v: 3, f: '=1+2' },
    ],
  ]
  const bytes = await writeWorkbookBytes({
    sheets: [
      { name: 'One', rows, merges },
      { name: 'Two', rows: [] },
    ],
  })
  const workbook = await readWorkbookBytes(new Blob([bytes as BlobPart]), { formulas: true })
  const sheet = workbook.sheet('One')
  expect(workbook.sheetNames).toEqual(['One', 'Two'])
  expect(workbook.sheet('toString')).toBeUndefined()
  expect(sheet?.merges).toEqual([merges[0]])
  expect(sheet?.range).toEqual(range([0, 0], [2, 1]))
  expect(sheet?.cell(2, 0)).toEqual({ t: 'n', v: 0.5, w: '50%', styled: false })
  expect(sheet?.cell(2, 1)?.f).toBe('1+2')
  expect(sheet?.cell(0, 1)).toBeNull()
  expect([...(sheet?.cells() ?? [])].map(([address]) => address)).toEqual([
    { r: 0, c: 0 },
    { r: 1, c: 0 },
    { r: 1, c: 1 },
    { r: 2, c: 0 },
    { r: 2, c: 1 },
  ])
  expect(sheet?.records({ range: 1 })).toEqual([{ a: 0.5, b: 3 }])
})

test('a text of values is read as a sheet', async () => {
  const { sheets } = await readWorkbookBytes('a,ü\n1,2')
  expect(sheets[0]?.grid()).toEqual([
    ['a', 'ü'],
    [1, 2],
  ])
})

test('a zip file names its entries, and unpacks those that are read', async () => {
  const words = 'long '.repeat(1000)
  const archive = await buildZip(
    [
      { path: 'mimetype', data: 'application/epub+zip', compression: 'STORE' },
      { path: 'text/', data: '' },
      { path: 'text/a.txt', data: words, date: new Date(2020, 1, 2) },
    ],
    { compression: 'DEFLATE', comment: 'Grüße' },
  )
  const bytes = new Uint8Array(await archive.arrayBuffer())
  expect(bytes.length).toBeLessThan(words.length)
  // Readers of books look for the type at this place.
  expect(strFromU8(bytes.subarray(30, 58))).toBe('mimetypeapplication/epub+zip')
  expect(strFromU8(bytes).endsWith('Grüße')).toBe(true)
  expect(Object.keys(unzipSync(bytes))).toHaveLength(3)

  const { files, get } = await readZip(archive)
  expect(files.map(({ path, directory }) => [path, directory])).toEqual([
    ['mimetype', false],
    ['text/', true],
    ['text/a.txt', false],
  ])
  expect(await get('text/a.txt')?.text()).toBe(words)
  expect(get('a.txt')).toBeNull()
  await expect(readZip(new Uint8Array(100))).rejects.toThrow('invalid zip data')
})
