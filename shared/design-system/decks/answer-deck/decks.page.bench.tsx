/*
 * Measures the answer deck in a real page: how many frames a drag draws beside a bare box, how the
 * time of an answer grows from 10 cards to 1,000, and what 40 opened and closed decks leave
 * behind. The benchmarks mount through stage, which draws synchronously and hands back a close
 * that its caller must use. Their cards come from sourceOf, whose answer and takeBack do nothing,
 * so no saving is part of the figures. Results go out through row, in some cases with the expected
 * bound beside them.
 */
import { sendPointer } from '@quendal/design-system/layers/testing/hands'
import { watchLeftovers } from '@quendal/design-system/layers/testing/leftovers'
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { Profiler } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished } from 'vitest'
import { AnswerDeck, type Proposal, type ProposalSource } from '.'

/**
 * With a move every 8 ms, a drag of 1,600 ms has at most about 200 moves. A screen of 60 Hz would
 * draw about 96 frames in that time.
 */
const DRAG_MS = 1600
const EVENT_MS = 8
/**
 * Held in the address itself, so no network load can disturb the measurement.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><rect width="400" height="300" fill="teal"/></svg>')}`

/**
 * Fills many optional parts of a card at once, so the drag is measured on a heavy card rather than
 * a bare one.
 */
const FULLEST: Partial<Proposal> = {
  value: 'The delivery came two weeks late, and the box was open on one side. '.repeat(4),
  tag: 'Order',
  reason: 'The customer has written twice.',
  media: { src: PICTURE },
  fields: ['Customer', 'Value', 'Since'].map((label) => ({ label, value: `${label} of this order` })),
  members: ['Lamp', 'Cable', 'Shade'].map((label) => ({ id: label, label })),
  parts: [{ phrase: 'two weeks late', categories: ['Delivery'] }],
}

/**
 * The empty answers make applyLook fall back to those of the look. The extra fields are spread
 * last, so they replace the numbered value, and an id among them would be shared by all cards.
 */
const sourceOf = (count: number, more: Partial<Proposal> = {}): ProposalSource => ({
  status: 'ready',
  answers: [],
  proposals: Array.from({ length: count }, (_, at) => ({ id: `c${at}`, title: 'Card', value: `Card ${at}`, ...more })),
  answer: () => undefined,
  takeBack: () => undefined,
})

function stage() {
  const container = document.body.appendChild(document.createElement('div'))
  const root = createRoot(container)
  const close = () => {
    root.unmount()
    container.remove()
  }
  // Without flushSync React could draw later, and a query right after draw would find no deck.
  return { container, close, draw: (content: React.ReactNode) => flushSync(() => root.render(content)) }
}

/** A hand that goes out to the right, wavers and comes back: where it is after this share of the time. */
const handAt = (share: number) => ({
  x: 300 * Math.sin(share * Math.PI) + 20 * Math.sin(share * 30),
  y: 40 * Math.sin(share * 7),
})

/** Plays the drag at a mouse's pace, and counts the frames that were drawn meanwhile. */
async function framesOfDrag(element: Element): Promise<number> {
  // The box is read before the press, because the card moves afterwards. The drag starts in the
  // middle, 20 pixels below the top edge.
  const box = element.getBoundingClientRect()
  const from = { x: box.left + box.width / 2, y: box.top + 20 }
  const send = (type: string, at: { x: number; y: number }, buttons: number) =>
    sendPointer(element, type, {
      clientX: from.x + at.x,
      clientY: from.y + at.y,
      pointerId: 1,
      isPrimary: true,
      buttons,
    })
  let frames = 0
  let isOver = false
  // Asks for the next frame until the drag is over. One callback may still run after that, but the
  // total has been returned by then.
  const count = () => {
    frames++
    if (!isOver) requestAnimationFrame(count)
  }
  send('pointerdown', { x: 0, y: 0 }, 1)
  requestAnimationFrame(count)
  const started = performance.now()
  // The position follows the clock and not the number of moves. A slow page sends fewer moves, yet
  // the drag lasts equally long, so the frame counts can be compared.
  for (let share = 0; share < 1; share = (performance.now() - started) / DRAG_MS) {
    send('pointermove', handAt(share), 1)
    await new Promise((resolve) => setTimeout(resolve, EVENT_MS))
  }
  isOver = true
  // The drag is cancelled rather than released, because the same single card has to be there for
  // the next drag.
  send('pointercancel', { x: 0, y: 0 }, 0)
  return frames
}

benchmark('one drag, on the fullest card and on a plain box', async (row) => {
  const { container, draw, close } = stage()
  onTestFinished(close)
  let renders = 0
  draw(
    <Profiler id="deck" onRender={() => renders++}>
      <AnswerDeck look="confirm" place="inline" source={sourceOf(1, FULLEST)} />
    </Profiler>,
  )
  // Gives the card time to settle before its size is taken for the plain box.
  await new Promise((resolve) => setTimeout(resolve, 600))
  const card = container.querySelector('.orvek-sd-layer')
  if (!card) throw new Error('No card')
  const { width, height } = card.getBoundingClientRect()

  const plain = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => plain.remove())
  Object.assign(plain.style, { width: `${width}px`, height: `${height}px`, background: 'white', marginInline: 'auto' })
  let press: PointerEvent | undefined
  // The press is not cleared after a drag. That does no harm to the figures, as the next drag
  // begins with a pointerdown that replaces it.
  plain.addEventListener('pointerdown', (event) => {
    press = event
  })
  plain.addEventListener('pointermove', ({ clientX, clientY }) => {
    if (!press) return
    const dx = clientX - press.clientX
    // The least work a drag can do: one transform per move. At 300 pixels to the right the box is
    // turned by 15 degrees.
    plain.style.transform = `translate3d(${dx}px,${clientY - press.clientY}px,0) rotate(${dx / 20}deg)`
  })

  // A first drag warms the page up and is not counted, which is why the renders are set back to
  // zero after it.
  await framesOfDrag(card)
  await new Promise((resolve) => setTimeout(resolve, 600))
  renders = 0
  const frames = { card: 0, plain: 0 }
  for (let times = 0; times < 8; times++) {
    // Only one of the two is laid out at a time, and they take turns so that a slow spell of the
    // machine falls on both. The element must be visible before its drag, or its measured box
    // would be empty.
    plain.hidden = true
    container.hidden = false
    frames.card += await framesOfDrag(card)
    await new Promise((resolve) => setTimeout(resolve, 400))
    plain.hidden = false
    container.hidden = true
    frames.plain += await framesOfDrag(plain)
  }
  row('frames: card', frames.card)
  row('frames: plain box', frames.plain)
  row('card against box', ratio(frames.card, frames.plain), 'at least 0.90×')
  row('drawings by React in eight drags', renders, 'none while dragging, one for each press')
})

benchmark('a deck of 1,000 cards', async (row) => {
  // The list is pinned because the dots in it show when an answer has arrived. The layers are
  // counted before the first answer.
  const answerTime = async (count: number) => {
    const { container, draw, close } = stage()
    draw(<AnswerDeck look="confirm" place="inline" source={sourceOf(count)} cards="pinned" />)
    await new Promise((resolve) => setTimeout(resolve, 300))
    const layers = container.querySelectorAll('.orvek-sd-layer').length
    const answered = () => container.querySelectorAll('.orvek-sd-jump-dot').length
    // The clock also covers the wait for the button to appear, and stops when one more dot is in
    // the page. Polling every millisecond keeps the rounding small.
    const time = await timeOf(async () => {
      const before = answered()
      await expect
        .poll(() => container.querySelector('.orvek-sd-edge[data-dir="right"]'), { interval: 1 })
        .not.toBeNull()
      container.querySelector<HTMLElement>('.orvek-sd-edge[data-dir="right"]')?.click()
      await expect.poll(answered, { interval: 1 }).toBe(before + 1)
    })
    close()
    return { time, layers }
  }
  // The two runs are awaited one after the other, so they do not compete for the same thread.
  const [few, many] = [await answerTime(10), await answerTime(1000)]
  row('cards in the page', many.layers, 'at most 2')
  row('an answer among 1,000 against one among 10', ratio(many.time, few.time))
})

benchmark('decks that were opened, answered, undone and closed', async (row) => {
  // Set up before the first deck is drawn, so that the watch covers the whole life of the decks.
  const left = watchLeftovers()
  const use = async () => {
    const { container, draw, close } = stage()
    draw(<AnswerDeck look="confirm" place="inline" source={sourceOf(3)} />)
    container.querySelector<HTMLElement>('.orvek-sd-edge[data-dir="right"]')?.click()
    await left.pause(250)
    container.querySelector<HTMLElement>('.orvek-sd-corner[data-corner="bl"]')?.click()
    await left.pause(20)
    close()
    await left.pause(20)
  }
  // One deck is used before the first count, so that what is set up once for the whole page is not
  // charged to the 40.
  await use()
  const counts = () => [left.listeners(), left.timers(), left.observers()]
  // A long pause lets timers that are still due run out, before both counts alike.
  await left.pause(7000)
  const before = counts()
  for (let times = 0; times < 40; times++) await use()
  await left.pause(7000)
  const after = counts()
  for (const [at, what] of ['listeners', 'timers', 'observers'].entries()) {
    row(`${what} left by 40 decks`, (after[at] ?? 0) - (before[at] ?? 0), 0)
  }
})
