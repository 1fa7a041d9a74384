import * as download from '@quendal/kit/download'
import { registerToast } from '@quendal/kit/notify'
import { heardConsole } from '@quendal/kit/testing/console'
import * as capture from '@quendal/print/capture'
import { expect, onTestFinished, test, vi } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import { useSavePdf } from './'

vi.mock('@quendal/print/capture', { spy: true })
vi.mock('@quendal/kit/download', { spy: true })

const saver = (title: string) => renderHook(() => useSavePdf({ view: 'Recipe', title, fallback: 'recipe' }))

test.for([
  ['Caldo  Verde / 2', 'caldo-verde-2.pdf'],
  ['KIRMIZI BİBER', 'kirmizi-biber.pdf'],
  [' ', 'recipe.pdf'],
])('an artifact called "%s" is saved as %s, once for two presses', async ([title = '', name]) => {
  const pdf = new Blob(['%PDF'])
  const captureDocumentPdf = vi.fn(async () => pdf)
  vi.mocked(capture.loadCaptureEngine).mockResolvedValue({ captureDocumentPdf } as never)
  const saved = vi.mocked(download.downloadFile).mockReset().mockReturnValue()
  const { result } = await saver(title)
  await Promise.all([1, 2].map(() => result.current.savePdf(document.body)))
  expect(saved.mock.calls).toEqual([[name, pdf, 'application/pdf']])
})

test('a PDF that fails is told, and can be tried again', async () => {
  const heard = heardConsole()
  const error = vi.fn()
  onTestFinished(registerToast({ error }))
  vi.mocked(capture.loadCaptureEngine).mockRejectedValue(new Error('No paper'))
  const { result } = await saver('Soup')
  await result.current.savePdf(document.body)
  await result.current.savePdf(document.body)
  expect(error.mock.calls.map(([title]) => title)).toEqual(Array(2).fill('The PDF could not be made'))
  expect(heard.error).toHaveLength(2)
  expect(result.current.saving).toBe(false)
})
