import { benchmark, ratio } from '@quendal/testing/benchmark'
import { vi } from 'vitest'
import { captureToPDFBlob } from './pdf'

/** The most pixels that are read at once while an element of so many pages becomes a PDF. */
async function largestPicture(pages: number): Promise<number> {
  const element = document.createElement('div')
  element.style.cssText = `width:210px;height:${297 * pages}px`
  document.body.append(element)
  const read = vi.spyOn(CanvasRenderingContext2D.prototype, 'getImageData')
  await captureToPDFBlob(element)
  element.remove()
  const sizes = read.mock.calls.map(([, , width, height]) => width * height)
  read.mockRestore()
  return Math.max(...sizes)
}

benchmark('A capture of 30 pages against one of 1', async (row) => {
  row('pixels held at once', ratio(await largestPicture(30), await largestPicture(1)), '1×')
})
