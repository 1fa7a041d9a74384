/*
 * Settles each drawing by hand to show that `pictureRedrawer` starts the second picture only once
 * the first has ended, even in an error.
 */
import type { Picture } from '@quendal/window-layer/port'
import { expect, test, vi } from 'vitest'
import { pictureRedrawer } from '.'

test('pictures are drawn one after the other, also past one that fails', async () => {
  const drawings: PromiseWithResolvers<Picture>[] = []
  const drawSvg = vi.fn(() => {
    const drawing = Promise.withResolvers<Picture>()
    drawings.push(drawing)
    return drawing.promise
  })
  const redraw = pictureRedrawer(drawSvg)
  const [first, second] = [redraw(Buffer.from('1'), 'svg'), redraw(Buffer.from('2'), 'gif')]
  // Both pictures are asked for by now, but the second still waits on the first's promise.
  await expect.poll(() => drawSvg).toHaveBeenCalledTimes(1)
  drawings[0]?.reject(new Error('no paint'))
  await expect(first).rejects.toThrow('no paint')
  await expect.poll(() => drawSvg).toHaveBeenCalledTimes(2)
  // The redrawer calls nothing but `toPng` on a picture, so this stub is enough.
  drawings[1]?.resolve({ toPng: () => Buffer.from('png') } as unknown as Picture)
  expect(await second).toEqual(Buffer.from('png'))
})
