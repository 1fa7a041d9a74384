/*
 * Runs whole canvases in a real browser and checks what a person would notice: kept places,
 * keyboard, folding, fitting, arranging, and how much is drawn. Most tests render TestCanvas, act
 * through clicks, keys or drags, and then read the document, the store or the calls of a mock.
 * What settles later is polled. Where something must not happen, a test first waits for a sign
 * that the action has taken effect, since a check made too early would pass for nothing.
 */
import type { Node } from '@xyflow/react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import type { GraphArrangementOptions } from '../arrangement/arrangement'
import { boxOf, drag, drawn, graphOf, placeOf, storeOf, TestCanvas } from '../testing/canvas'

/**
 * Shared by many tests, which spread it or map it to new boxes and leave the original as it is.
 */
const GRAPH = graphOf('ab bc')

test('a box stays where it was put, also for another window, and for no other graph', async () => {
  // Outlives each canvas of this test, so it alone carries places from one to the next.
  const store = storeOf()
  // Both graphs have boxes of the same names.
  const canvas = (storeKey: string) => <TestCanvas {...graphOf('ab bc')} arrangement={{ store, storeKey }} />
  const { rerender, unmount } = await render(canvas('first'))
  drag(await boxOf('a'), 40, 60)
  const moved = placeOf(await boxOf('a'))
  expect(moved).not.toBe('0 100')
  expect(store.value).toMatchObject({ places: { own: { a: {} } } })

  // Meanwhile another window puts b elsewhere.
  const kept = store.value as { places: { own: object } }
  // Written past the canvas, which isn't told of it. The next drag has to build on what the store
  // holds by then, or b would be lost.
  store.value = { ...kept, places: { own: { ...kept.places.own, b: { x: 7, y: 8 } } } }
  drag(await boxOf('c'), 10, 50)
  expect(store.value).toMatchObject({ places: { own: { a: {}, b: { x: 7, y: 8 }, c: {} } } })

  const first = store.value
  // With nothing kept, only places left over from the first key could move a away from 0, 100.
  store.value = undefined
  await rerender(canvas('second'))
  await expect.poll(async () => placeOf(await boxOf('a'))).toBe('0 100')
  // The next canvas must start without state, so that all it knows comes from the store.
  await unmount()

  store.value = first
  await render(canvas('first'))
  expect(placeOf(await boxOf('a'))).toBe(moved)
  // This canvas was never told of b by a drag, so 7, 8 can only have been read from the store.
  expect(placeOf(await boxOf('b'))).toBe('7 8')
})

test('a step of a drag draws the dragged box alone, and a move of the view none', async () => {
  await render(<TestCanvas {...GRAPH} />)
  const box = await boxOf('b')
  // Selecting a box draws it too. Done beforehand, it stays out of the count for the drag.
  await userEvent.click(box)
  // The list is shared with the test canvas, so it is emptied in place.
  drawn.length = 0
  drag(box, 30, 30)
  await expect.poll(() => drawn).toContain('b')
  // One drag may draw b several times, and the set asks only which boxes were drawn.
  expect(new Set(drawn)).toEqual(new Set(['b']))
  drawn.length = 0
  const viewport = document.querySelector<HTMLElement>('.react-flow__viewport')
  const before = viewport?.style.transform
  drag(document.querySelector('.react-flow__pane') as Element, 50, 150)
  // The view must have moved before an empty list means anything.
  await expect.poll(() => viewport?.style.transform).not.toBe(before)
  expect(drawn).toEqual([])
})

test('Escape lets go of a box, and Tab goes on from there', async () => {
  await render(<TestCanvas {...GRAPH} />)
  const box = await boxOf('b')
  // Focus alone doesn't select, so the selection that follows is the work of Enter.
  box.focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(box).toHaveClass('selected')
  await userEvent.keyboard('{Escape}')
  await expect.element(box).not.toHaveClass('selected')
  await userEvent.tab()
  // Focus has stayed on b after Escape, otherwise Tab would start elsewhere.
  await expect.element(await boxOf('c')).toHaveFocus()
})

test('keys count only in the canvas that has the keyboard, and in no field of it', async () => {
  // Given to the first canvas only, so a call shows which canvas took the key.
  const openDetails = vi.fn()
  const slots = { topLeft: <input aria-label="Search" /> }
  await render(
    <>
      <TestCanvas {...GRAPH} canvas={{ details: { openDetails }, slots }} />
      <TestCanvas {...graphOf('xy')} canvas={{ readOnly: true }} />
    </>,
  )
  await userEvent.click(await boxOf('x'))
  // The second canvas is read-only, so x has to survive this. The last line of the test looks for
  // it.
  await userEvent.keyboard('{Delete}')
  await userEvent.click(await boxOf('a'))
  await userEvent.keyboard('{Enter}')
  expect(openDetails).toHaveBeenCalledOnce()
  await userEvent.click(page.getByRole('textbox', { name: 'Search' }).first())
  // Box a was pressed just before. If the canvas took keys from its field, a would be gone or its
  // details opened again.
  await userEvent.keyboard('{Backspace}{Delete}{Enter}')
  expect(openDetails).toHaveBeenCalledOnce()
  await boxOf('a')

  // Brings the keyboard back from the field to the canvas, where the same Backspace now deletes.
  await userEvent.click(await boxOf('a'))
  await userEvent.keyboard('{Backspace}')
  await expect.poll(() => document.querySelector('[data-id="a"].react-flow__node')).toBeNull()
  await boxOf('x')
})

test('all boxes are selected by keyboard', async () => {
  await render(<TestCanvas {...GRAPH} />)
  await userEvent.click(await boxOf('a'))
  await userEvent.keyboard('{Control>}a{/Control}')
  // Boxes a, b and c.
  await expect.poll(() => document.querySelectorAll('.react-flow__node.selected').length).toBe(3)
})

test('a held Enter opens details once, and a frame has none', async () => {
  const openDetails = vi.fn()
  // Counts as frame-like through its spec_type, and so has no details to open.
  const frame: Node = { id: 'f', type: 'info', position: { x: 0, y: 0 }, data: { spec_type: 'info.frame' } }
  await render(<TestCanvas nodes={[...GRAPH.nodes, frame]} edges={[]} canvas={{ details: { openDetails } }} />)
  // Made by hand to set the repeat flag, which a browser sets on the further events of a held key.
  const press = (element: Element, repeat: boolean) =>
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true, repeat }))
  const box = await boxOf('b')
  press(box, false)
  press(box, true)
  press(await boxOf('f'), false)
  // Three presses leave one call: the repeat and the frame add none.
  expect(openDetails.mock.calls.map(([node]) => node.id)).toEqual(['b'])
})

test('a branch folds away, and the line into it leads to its box', async () => {
  const details = { nameOf: ({ id }: Node) => `Box ${id}` }
  // Box c hangs below both b and x. Folding a therefore hides b, while x keeps c in view.
  await render(<TestCanvas {...graphOf('ab bc xc')} canvas={{ refitOnFold: false, details }} />)
  await boxOf('a')
  // The buttons share one name, so the description has to say whose branch each of them folds.
  await expect.element(page.getByRole('button', { name: 'Collapse' }).first()).toHaveAccessibleDescription('Box a')
  await userEvent.click(page.getByRole('button', { name: 'Collapse' }).first())
  await expect.poll(() => document.querySelector('.react-flow__node[data-id="b"]')).toBeNull()
  await boxOf('c')
  // The count takes in b and c, though c is still drawn.
  await userEvent.click(page.getByRole('button', { name: 'Show 2 below' }))
  await boxOf('b')
})

test('a chain of hundreds of boxes has buttons only around what is seen', async () => {
  // At 200 pixels apart, the last box stands at 49,800, far beyond any window.
  const nodes = Array.from({ length: 250 }, (_, at) => {
    return { id: `${at}`, type: 'box', position: { x: at * 200, y: 0 }, data: {} }
  })
  // The slice starts at box 1 while its index starts at 0, so each line runs from a box to the
  // next: 0 to 1, 1 to 2.
  const edges = nodes.slice(1).map(({ id }, at) => ({ id, type: 'line', source: `${at}`, target: id }))
  await render(<TestCanvas nodes={nodes} edges={edges} />)
  await boxOf('0')
  const buttons = () => document.querySelectorAll('[data-graph-node-for]').length
  // No buttons at all would also be fewer than fifty, so the first ones are awaited.
  await expect.poll(buttons).toBeGreaterThan(0)
  expect(buttons()).toBeLessThan(50)
})

test('a fold button out of view comes into view when Tab reaches it', async () => {
  const [near, ...others] = graphOf('ab cd').nodes
  if (!near) throw new Error('There are no boxes.')
  // Box a stays near the origin while b, c and d go 5000 to the right, with d lower so that it
  // doesn't cover c.
  const nodes = [near, ...others.map((node) => ({ ...node, position: { x: 5000, y: node.id === 'd' ? 300 : 0 } }))]
  // A first fit would bring both groups into view and leave nothing to scroll to.
  await render(<TestCanvas nodes={nodes} edges={graphOf('ab cd').edges} canvas={{ fitView: false }} />)
  await boxOf('a')
  const pane = document.querySelector('.react-flow') as Element
  const farButton = () => document.querySelector<HTMLElement>('[data-graph-node-for="c"] button')
  // The button has to be in the document even while out of view, or Tab could not reach it.
  await expect.poll(farButton).not.toBeNull()
  const isSeen = () => {
    // Only left and right are compared, since the box was moved away sideways.
    const [button, view] = [farButton()?.getBoundingClientRect(), pane.getBoundingClientRect()]
    return button !== undefined && button.left >= view.left && button.right <= view.right
  }
  expect(isSeen()).toBe(false)
  // Box b has no branch, so the next button after that of a is the one of c.
  document.querySelector<HTMLElement>('[data-graph-node-for="a"] button')?.focus()
  await userEvent.tab()
  await expect.element(farButton()).toHaveFocus()
  await expect.poll(isSeen).toBe(true)
})

test('a folded box can have any name, and lines that make no branch lead to it too', async () => {
  const { nodes } = graphOf('ab cd')
  // The fourth box is left out, so no box d is drawn.
  const [a, b, c] = nodes
  // Every plain object inherits a property called constructor. A lookup by id in such an object
  // would find a function where nothing was stored.
  const edges = [
    { id: 'down', type: 'line', source: 'constructor', target: 'b' },
    { id: 'beside', type: 'line', source: 'c', target: 'b' },
  ]
  await render(
    <TestCanvas
      nodes={[{ ...a, id: 'constructor' }, b, c] as Node[]}
      edges={edges}
      canvas={{ refitOnFold: false, foldsAlong: ({ id }) => id === 'down' }}
    />,
  )
  await boxOf('b')
  // Only the line named down makes a branch, so there is a single button to press.
  await userEvent.click(page.getByRole('button', { name: 'Collapse' }))
  await expect.element(page.getByRole('button', { name: 'Show 1 below' })).toBeVisible()
  const place = document.querySelector<HTMLElement>('[data-graph-node-for="constructor"]')?.style.transform
  // A place that could not be worked out would not come out as whole pixels and would fail the
  // pattern.
  expect(place).toMatch(/^translate\(\d+px, \d+px\)/)
  const line = document.querySelector('.react-flow__edge[data-id="beside"]')
  // Its target b is hidden, so the line now ends at the box that folded b away.
  expect(line?.getAttribute('aria-label')).toBe('Edge from c to constructor')
})

test('what a folded graph leaves is brought into view, also where its boxes stay', async () => {
  const [a, b, c] = graphOf('ab bc').nodes
  const far = { x: 5000, y: 5000 }
  // At zoom 1 the boxes at 5000 appear at 100, while a, near the origin, lies some 4900 pixels
  // outside.
  const viewport = { x: -4900, y: -4900, zoom: 1 }
  await render(
    <TestCanvas
      nodes={[a, { ...b, position: far }, { ...c, position: far }] as Node[]}
      edges={GRAPH.edges}
      tools
      arrangement={{
        opening: { settled: true },
        folds: { initial: () => [] },
        store: storeOf({ arrangement: 'own', viewport }),
      }}
      canvas={{ refitOnFold: false }}
    />,
  )
  const canvas = document.querySelector('.react-flow') as Element
  // Looks at the upper left corner alone, which is enough to tell such distances apart.
  const isSeen = async () => {
    const { x, y } = (await boxOf('a')).getBoundingClientRect()
    const { left, right, top, bottom } = canvas.getBoundingClientRect()
    return x >= left && x < right && y >= top && y < bottom
  }
  expect(await isSeen()).toBe(false)
  await userEvent.click(page.getByRole('button', { name: 'Arrange' }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Collapse all' }))
  // Box a doesn't move and refitting on a fold is off, so the view itself has to come back to it.
  await expect.poll(isSeen).toBe(true)
})

test('a fitted graph is fitted still where its canvas has grown, and the way back stays', async () => {
  const graph = graphOf('ab bc cd de ef fg gh')
  const { rerender } = await render(<TestCanvas {...graph} width={660} tools />)
  await boxOf('a')
  // The first entry of the matrix is the horizontal scale, which is the zoom.
  const zoom = () =>
    new DOMMatrix(getComputedStyle(document.querySelector('.react-flow__viewport') as Element).transform).a
  // Taken before the button is pressed, as this is the view to which the way back must lead.
  const before = zoom()
  await userEvent.click(page.getByRole('button', { name: 'Fit to screen' }))
  const back = page.getByRole('button', { name: 'Back to the view before' })
  await expect.element(back).toBeVisible()
  const fitted = zoom()
  // An edge that is dragged gives it one size after the other.
  for (const width of [760, 960]) await rerender(<TestCanvas {...graph} width={width} tools />)
  // The width grows from 660 to 960, about 1.45 times, while 760 would give only 1.15. So the fit
  // must have followed the last size and not just the first.
  await expect.poll(() => zoom() / fitted).toBeGreaterThan(1.3)
  await userEvent.click(back)
  // Had a fit after a resize been noted as the view before, this would return to a fitted zoom.
  await expect.poll(zoom).toBe(before)
})

test('a graph is seen once it is arranged, and until then that it will be', async () => {
  // Holds the layout open until the test resolves it, so the time before can be looked at without
  // a race.
  const layout = Promise.withResolvers<Record<string, { x: number; y: number }>>()
  const arrangement = { opening: { settled: true }, arrangeOwn: true, arrange: () => layout.promise }
  await render(<TestCanvas {...graphOf('ab')} arrangement={arrangement} />)
  const opacity = () => getComputedStyle(document.querySelector('.react-flow__viewport') as Element).opacity
  const sign = page.getByRole('img', { name: 'Arranging' })
  // Both are read in one poll, so the sign and the hidden graph must be there together.
  await expect.poll(() => [sign.elements().length, opacity()]).toEqual([1, '0'])
  layout.resolve({ a: { x: 5, y: 6 }, b: { x: 5, y: 100 } })
  await expect.poll(opacity).toBe('1')
  // Read without polling: once the graph is visible, its boxes already have their new places.
  expect(placeOf(await boxOf('a'))).toBe('5 6')
  await expect.poll(() => sign.elements()).toEqual([])
})

test('lines can wait until their boxes rest, and branches fold all the same', async () => {
  const graph = graphOf('ab')
  const { rerender } = await render(<TestCanvas {...graph} canvas={{ linesWait: true }} />)
  await boxOf('b')
  // Also shows that the canvas is past its first drawing, so the zero below is not just an early
  // look.
  await expect.element(page.getByRole('button', { name: 'Collapse' })).toBeVisible()
  const lines = () => document.querySelectorAll('.react-flow__edge').length
  expect(lines()).toBe(0)
  await rerender(<TestCanvas {...graph} canvas={{ linesWait: false }} />)
  await expect.poll(lines).toBe(1)
})

test('hundreds of lines come in steps, between which the page answers', async () => {
  const { nodes } = graphOf('ab')
  const edges = Array.from({ length: 120 }, (_, at) => ({ id: `line ${at}`, source: 'a', target: 'b' }))
  // Starts at nothing, so that the first batch is measured as a step too.
  const counts = [0]
  // Runs once after a batch of changes made in one go, so each noted count is a state between two
  // pieces of work.
  const watcher = new MutationObserver(() => {
    const count = document.querySelectorAll('.react-flow__edge').length
    if (count !== counts.at(-1)) counts.push(count)
  })
  // Watching starts before the first render, so no batch can slip by.
  watcher.observe(document.body, { childList: true, subtree: true })
  const { rerender } = await render(<TestCanvas nodes={nodes} edges={edges} canvas={{ linesWait: true }} />)
  await boxOf('b')
  await rerender(<TestCanvas nodes={nodes} edges={edges} canvas={{ linesWait: false }} />)
  await expect.poll(() => counts.at(-1)).toBe(edges.length)
  watcher.disconnect()
  // The slice shifts the index by one, so counts[at] is the count before. For example, 0, 50, 100,
  // 120 gives steps of 50, 50 and 20.
  const steps = counts.slice(1).map((count, at) => count - (counts[at] ?? 0))
  expect(Math.max(...steps)).toBeLessThanOrEqual(50)
})

test('a line that comes to fifty others leaves them drawn', async () => {
  const { nodes } = graphOf('ab')
  // One more than the fifty that are drawn at first.
  const edges = Array.from({ length: 51 }, (_, at) => ({ id: `line ${at}`, source: 'a', target: 'b' }))
  const count = () => document.querySelectorAll('.react-flow__edge').length
  const { rerender } = await render(<TestCanvas nodes={nodes} edges={edges.slice(0, 50)} />)
  await expect.poll(count).toBe(50)
  // Holds the lowest count seen at any change. The final 51 alone would not show that lines had
  // gone and come back.
  let least = 50
  const watcher = new MutationObserver(() => {
    least = Math.min(least, count())
  })
  watcher.observe(document.body, { childList: true, subtree: true })
  await rerender(<TestCanvas nodes={nodes} edges={edges} />)
  await expect.poll(count).toBe(51)
  watcher.disconnect()
  // Starting over in steps would have taken the count below fifty for a while.
  expect(least).toBe(50)
})

test('of hundreds of lines those in view come first', async () => {
  // The order is turned around: box 199 is at the top at 0, and box 0 at the bottom at 19,900.
  // Drawn in the order of the list, the lines at the top would come last.
  const nodes = Array.from({ length: 200 }, (_, at) => ({
    ...{ id: `${at}`, type: 'box', data: {} },
    position: { x: 0, y: (199 - at) * 100 },
  }))
  const edges = nodes.slice(1).map(({ id }, at) => ({ id: `to ${id}`, type: 'line', source: `${at}`, target: id }))
  // Only the first resolve of a promise counts, so later batches leave this list as it was.
  const drawnFirst = Promise.withResolvers<string[]>()
  const watcher = new MutationObserver(() => {
    const lines = [...document.querySelectorAll<HTMLElement>('.react-flow__edge')]
    if (lines.length > 0) drawnFirst.resolve(lines.flatMap(({ dataset }) => dataset.id ?? []))
  })
  watcher.observe(document.body, { childList: true, subtree: true })
  await render(<TestCanvas nodes={nodes} edges={edges} />)
  // This line joins box 198 at 100 with box 199 at 0, and is the last in the list.
  expect(await drawnFirst.promise).toContain('to 199')
  watcher.disconnect()
})

test('a zoom changes no style that all boxes would take over', async () => {
  await render(<TestCanvas {...graphOf('ab bc')} canvas={{ foldable: true, chrome: {} }} />)
  await boxOf('c')
  const canvas = document.querySelector<HTMLElement>('.react-flow')
  // Gives 0 while there is no button, so the poll below waits for one that has been laid out.
  const button = () => document.querySelector('[data-graph-node-for] button')?.getBoundingClientRect().width ?? 0
  await expect.poll(button).toBeGreaterThan(0)
  // A custom property set on this element would be inherited by all boxes, and each zoom would
  // make the browser style them anew.
  const style = canvas?.getAttribute('style')
  const viewport = document.querySelector<HTMLElement>('.react-flow__viewport')
  const before = viewport?.style.transform
  for (let presses = 0; presses < 4; presses += 1) await page.getByRole('button', { name: 'Zoom out' }).click()
  // Without a zoom that has taken effect, an unchanged style would prove nothing.
  await expect.poll(() => viewport?.style.transform).not.toBe(before)
  expect(canvas?.getAttribute('style')).toBe(style)
})

test('a box whose button is pressed stays under the pointer, in a view that is kept', async () => {
  const { nodes, edges } = graphOf('ab bc bd')
  const viewport = { x: 10, y: 20, zoom: 1 }
  // The place of a box depends on how many are seen: four give 4 × 60 = 240, and the two left
  // after folding b give 120.
  const store = storeOf({ arrangement: 'own', viewport })
  // As in a tree, a smaller branch brings all of it elsewhere.
  const arrange: GraphArrangementOptions['arrange'] = async (seen) =>
    new Map(seen.map(({ id, position }) => [id, { x: position.x, y: seen.length * 60 }]))
  await render(
    <TestCanvas
      nodes={nodes}
      edges={edges}
      arrangement={{ opening: { settled: true }, folds: { initial: () => [] }, arrange, arrangeOwn: true, store }}
      canvas={{ refitOnFold: false }}
    />,
  )
  const b = await boxOf('b')
  await expect.poll(() => placeOf(b)).toBe('200 240')
  // The width is compared with the place because it would change with the zoom. Rounding forgives
  // fractions of a pixel.
  const seenAt = () => {
    const { x, y, width } = b.getBoundingClientRect()
    return [x, y, width].map(Math.round)
  }
  const before = seenAt()
  // Both a and b have a branch, and the last button is that of b.
  await userEvent.click(page.getByRole('button', { name: 'Collapse' }).last())
  await expect.poll(() => placeOf(b)).toBe('200 120')
  await expect.poll(seenAt).toEqual(before)
  // Box b rose by 120 at zoom 1, so the view goes down by as much, from 20 to 140, and that view
  // is what is kept.
  expect(store.value).toMatchObject({ collapsed: ['b'], viewport: { ...viewport, y: viewport.y + 120 } })
})

test('a place that is none counts as not said', async () => {
  const [a, b] = graphOf('ab').nodes
  // Only a gets a usable place. NaN is a number to the type checker, so it has to be caught while
  // running.
  const arrange = async () => ({ a: { x: 5, y: 6 }, b: { x: Number.NaN, y: 6 } })
  // The types ask for a position, so the missing one needs a cast.
  const nodes = [{ ...a, position: undefined }, b] as unknown as Node[]
  await render(<TestCanvas nodes={nodes} edges={[]} arrangement={{ arrange, defaultArrangement: 'flow-right' }} />)
  await expect.poll(async () => placeOf(await boxOf('a'))).toBe('5 6')
  // Its place from the layout is dropped, and b stays where the graph put it.
  expect(placeOf(await boxOf('b'))).toBe('200 100')
})

test('what moves the view by hand is the person’s move', async () => {
  const onMoveEnd = vi.fn()
  await render(
    <TestCanvas {...graphOf('ab bc cd de ef')} canvas={{ onMoveEnd, chrome: { minimap: { defaultOn: true } } }} />,
  )
  const box = await boxOf('e')
  await userEvent.click(page.getByRole('button', { name: 'Zoom in' }))
  // The first argument says whether the move was the person's.
  await expect.poll(() => onMoveEnd.mock.calls.at(-1)?.[0]).toBe(true)
  // Otherwise the call from the zoom button would satisfy the next poll.
  onMoveEnd.mockClear()
  // The library brings it into view.
  await userEvent.click(await boxOf('a'))
  // Tab moves the focus along to boxes outside the zoomed view. The keys are the person's,
  // although the library does the moving.
  await userEvent.keyboard('{Tab}{Tab}{Tab}{Tab}{Tab}')
  await expect.poll(() => onMoveEnd.mock.calls.at(-1)?.[0]).toBe(true)
  expect(box).toBeDefined()
})

test('boxes that can’t be arranged stay, can be moved, and are arranged next time', async () => {
  const onError = vi.fn()
  const arrange = vi.fn(async (): Promise<Record<string, { x: number; y: number }>> => {
    // The mock notes a call before it runs the function, so the length is already 1 during the
    // first call, and only that one fails.
    if (arrange.mock.calls.length === 1) throw new Error('No way.')
    return { a: { x: 5, y: 6 } }
  })
  const options = { arrange, onError, defaultArrangement: 'flow-right' }
  const { rerender } = await render(<TestCanvas {...GRAPH} arrangement={options} />)
  await expect.poll(() => onError).toHaveBeenCalledOnce()
  // The failure leaves the boxes at the places the graph gave them.
  expect(placeOf(await boxOf('a'))).toBe('0 100')
  drag(await boxOf('b'), 0, 80)
  expect(placeOf(await boxOf('b'))).not.toBe('200 100')
  // Another box makes another graph, and so the layout is tried a second time. This time it
  // answers, for a alone.
  await rerender(<TestCanvas {...graphOf('ab bc cd')} arrangement={options} />)
  await expect.poll(async () => placeOf(await boxOf('a'))).toBe('5 6')
})

test('a graph in a closed section is framed once it is seen', async () => {
  // So far from the origin that no box is seen unless the view goes there.
  const far = { ...GRAPH, nodes: GRAPH.nodes.map((node) => ({ ...node, position: { x: 9000, y: 9000 } })) }
  // The same elements with another display, so the canvas stays mounted and is only revealed.
  const canvas = (display: string) => (
    <div style={{ display }}>
      <TestCanvas {...far} arrangement={{ opening: { settled: true } }} />
    </div>
  )
  // An element inside display none has no size, so there is nothing yet to fit the graph into.
  const { rerender } = await render(canvas('none'))
  await rerender(canvas('block'))
  const frame = document.querySelector('.react-flow') as Element
  const isSeen = async () => {
    const { x, y } = (await boxOf('a')).getBoundingClientRect()
    const { left, right, top, bottom } = frame.getBoundingClientRect()
    return x >= left && x < right && y >= top && y < bottom
  }
  // The first fit must have waited for a real size instead of being spent while hidden.
  await expect.poll(isSeen).toBe(true)
})
