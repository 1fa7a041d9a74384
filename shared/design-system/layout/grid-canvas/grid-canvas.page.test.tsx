/*
 * Drives the canvas in a real browser with keys, mouse pointers and touch, and checks the
 * placements it reports. Canvas keeps the reported items in state, so each step starts from the
 * result of the one before. The drag helper leaves the pointer down, and a test ends the gesture
 * itself with release or a pointercancel. That lets it measure the tile in the middle of a drag.
 */
import { sendFingerPointers } from '@quendal/design-system/finger-pointers'
import { touchDown } from '@quendal/design-system/finger-pointers/testing/finger'
import { boxOf, named, pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { GridCanvas, type GridCanvasItem, type GridCanvasProps } from '.'

sendFingerPointers()

const tile = (id: string) => named('group', `${id}. Arrow keys move, Shift and arrow keys resize.`)
/**
 * Only the wide placements, written as "x,y w×h" in cells.
 */
const placesOf = (items: readonly GridCanvasItem[]) => items.map(({ lg: { x, y, w, h } }) => `${x},${y} ${w}×${h}`)

/**
 * Three tiles of 4 columns fill the 12 of the wide grid, so widening or moving one meets its
 * neighbour.
 */
const ITEMS = ['a', 'b', 'c'].map((id, index) => ({ id, lg: { x: index * 4, y: 0, w: 4, h: 2 } }))

/** 1200 px wide, so that a column takes 100. */
function Canvas({
  width = 1200,
  onChange,
  items: first = ITEMS,
  ...props
}: Partial<GridCanvasProps> & { width?: number }) {
  const [items, setItems] = useState(first)
  return (
    <div style={{ width }}>
      <GridCanvas
        editable
        items={items}
        itemLabel={(id) => id}
        renderItem={(id) => id}
        rowHeight={50}
        onChange={(next, edit) => {
          onChange?.(next, edit)
          setItems(next)
        }}
        {...props}
      />
    </div>
  )
}

/**
 * Presses at the centre, moves once and waits two frames, so that the moved tile has been drawn
 * before a test measures it.
 */
async function drag(target: Element, dx: number, dy: number): Promise<void> {
  const { left, top, width, height } = target.getBoundingClientRect()
  const [clientX, clientY] = [left + width / 2, top + height / 2]
  sendPointer(target, 'pointerdown', { clientX, clientY, button: 0 })
  sendPointer(target, 'pointermove', { clientX: clientX + dx, clientY: clientY + dy })
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
}

const release = () => sendPointer(document.body, 'pointerup')

test('a tile is moved and resized by keys, and each step is announced', async () => {
  const onChange = vi.fn()
  await render(<Canvas onChange={onChange} />)
  await pressTo('{Tab}', tile('a'))
  await userEvent.keyboard('{ArrowRight}')
  // The announcement counts from 1, while placements count from 0.
  await expect.element(page.getByText('a: column 2, row 1, 4 wide, 2 tall')).toBeInTheDocument()
  await userEvent.keyboard('{Shift>}{ArrowDown}{/Shift}')
  await expect.element(page.getByText('a: column 2, row 1, 4 wide, 3 tall')).toBeInTheDocument()
  // At column 1, a covers columns 1 to 4 and overlaps b, which starts at 4, so b is pushed to row
  // 2. Once a is 3 tall, b goes to row 3. Nothing touches c.
  expect(onChange.mock.calls.map(([items, edit]) => [...placesOf(items), edit.id])).toEqual([
    ['1,0 4×2', '4,2 4×2', '8,0 4×2', 'a'],
    ['1,0 4×3', '4,3 4×2', '8,0 4×2', 'a'],
  ])
  // Nothing above: nothing to report.
  await userEvent.keyboard('{ArrowUp}')
  expect(onChange).toHaveBeenCalledTimes(2)
})

test('a dragged tile follows the pointer, and draws no other tile anew', async () => {
  const onChange = vi.fn()
  const items = Array.from({ length: 200 }, (_, index) => ({
    id: `${index}`,
    lg: { x: (index % 4) * 3, y: Math.floor(index / 4), w: 3, h: 1 },
  }))
  const renderItem = vi.fn((id: string) => id)
  await render(<Canvas items={items} onChange={onChange} renderItem={renderItem} />)
  const first = tile('0').element()
  const { left } = first.getBoundingClientRect()
  // Forgets the calls of the first render, so that only those caused by the drag are counted.
  renderItem.mockClear()
  await drag(first, 310, 60)
  // During the drag the tile follows by the pixel; it snaps to cells only in the reported
  // placement.
  expect(first.getBoundingClientRect().left - left).toBe(310)
  expect(document.documentElement).toHaveAttribute('data-orvek-grid-gesture', 'move')
  expect(renderItem.mock.calls.filter(([id]) => id !== '0')).toEqual([])
  release()
  await expect.poll(() => onChange.mock.calls.length).toBe(1)
  // 310 px rounds to 3 columns of 100, and 60 px to 1 row of 50. Tile 1 still stands in row 0
  // above that place, so the dropped tile does not float up.
  expect(placesOf(onChange.mock.calls[0]?.[0])[0]).toBe('3,1 3×1')
  expect(document.documentElement).not.toHaveAttribute('data-orvek-grid-gesture')
})

test('a corner resizes, less than 4 px move nothing, and a cancelled drag is forgotten', async () => {
  const onChange = vi.fn()
  await render(<Canvas onChange={onChange} />)
  await drag(tile('b').element(), 3, 3)
  release()
  await drag(tile('b').element(), 200, 0)
  sendPointer(document.body, 'pointercancel')
  expect(onChange).not.toHaveBeenCalled()
  // The width goes from 400 to 210 px, which rounds to 2 columns, and the height from 100 to 160
  // px, which rounds to 3 rows.
  await drag(tile('b').element().querySelector('[data-grid-resize]') as Element, -190, 60)
  release()
  await expect.poll(() => onChange.mock.calls.map(([items]) => placesOf(items)[1])).toEqual(['4,0 2×3'])
})

test('a narrow canvas has a layout of its own, which a finger changes by the handle alone', async () => {
  const onChange = vi.fn()
  const renderItem = (id: string) => <span data-grid-drag-handle="">{`Move ${id}`}</span>
  await render(<Canvas width={400} onChange={onChange} renderItem={renderItem} />)
  // At 400 px the narrow grid applies, with 4 columns of 100. A width of 4 out of 12 scales to 2
  // after rounding up, which makes 200 px.
  expect(boxOf(tile('a'))).toMatchObject({ width: 200, height: 100 })
  // The same movement is made twice, first from the tile itself and then from its handle. Only the
  // second may report an edit.
  for (const target of [tile('a').element(), page.getByText('Move a').element()]) {
    const finger = touchDown(target, target === tile('a').element() ? { clientX: 150, clientY: 80 } : undefined)
    finger.moveBy(0, 10)
    finger.moveBy(0, 190)
    await new Promise(requestAnimationFrame)
    finger.lift()
  }
  await expect.poll(() => onChange.mock.calls.map(([, edit]) => edit)).toEqual([{ breakpoint: 'sm', id: 'a' }])
  // The finger takes a 4 rows down. That frees the space above c, which floats up from row 2 to
  // row 0, and a comes to rest below it at row 2. The wide placement stays as it was.
  expect(onChange.mock.calls[0]?.[0][0]).toEqual({ id: 'a', lg: ITEMS[0]?.lg, sm: { x: 0, y: 2, w: 2, h: 2 } })
})

test('in lines tiles change places', async () => {
  const onChange = vi.fn()
  await render(<Canvas fit="content" onChange={onChange} />)
  await drag(tile('a').element(), 700, 0)
  release()
  // Here a and b trade places while c stays last, and tiles given as 2 rows tall come back as 1.
  await expect
    .poll(() => onChange.mock.calls.map(([items]) => placesOf(items)))
    .toEqual([['4,0 4×1', '0,0 4×1', '8,0 4×1']])
  // Starts from the dropped order, so one step to the left takes a back to the first column.
  await pressTo('{Tab}', tile('a'))
  await userEvent.keyboard('{ArrowLeft}')
  await expect.element(page.getByText('a: column 1, row 1, 4 wide, 1 tall')).toBeInTheDocument()
})
