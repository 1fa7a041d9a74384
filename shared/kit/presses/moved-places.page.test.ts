import { expect, onTestFinished, test } from 'vitest'
import { whenDrawn } from '../when-drawn'
import { placesMayMove } from './moved-places'

const rowOf = (name: string) => `<li style="height: 40px"><button>${name}</button></li>`

/** A list in a box that scrolls, and the names of the buttons that were pressed. */
function showList() {
  const box = document.createElement('div')
  box.style.cssText = 'position: fixed; inset: 0 0 auto; height: 160px; overflow: auto'
  box.innerHTML = `<ul style="margin: 0; padding: 0">${['Tea', 'Rye', 'Ale', 'Oil', 'Nut', 'Fig'].map(rowOf).join('')}</ul>`
  document.body.append(box)
  // Forgets what has moved in the test before.
  document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))
  onTestFinished(() => box.remove())
  const pressed: unknown[] = []
  box.addEventListener('click', ({ target }) => {
    if (target instanceof HTMLButtonElement) pressed.push(target.textContent)
  })
  const list = box.firstElementChild as Element
  return { box, list, pressed }
}

function send(type: string, element: Element, madeAt = performance.now()) {
  const { x, y } = element.getBoundingClientRect()
  const Kind = type.startsWith('pointer') ? PointerEvent : MouseEvent
  const init = { bubbles: true, cancelable: true, clientX: x + 5, clientY: y + 5, detail: 1 }
  const event = new Kind(type, init)
  Object.defineProperty(event, 'timeStamp', { value: madeAt })
  element.dispatchEvent(event)
}

function press(name: string, madeAt: number) {
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === name) as Element
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) send(type, button, madeAt)
}

type Shown = ReturnType<typeof showList>

/** What others do to the list at that moment. */
function change(act: () => void) {
  placesMayMove()
  act()
}

const addRow = ({ list }: Shown) => change(() => list.insertAdjacentHTML('afterbegin', rowOf('New')))
const scroll = ({ box }: Shown) => {
  box.scrollTop = 40
  box.dispatchEvent(new Event('scroll'))
}

test.for<[string, (shown: Shown) => unknown, readonly string[]]>([
  ['has just moved into the place of another', addRow, []],
  [
    'has been away from its place for a moment',
    async (shown) => {
      addRow(shown)
      await new Promise(whenDrawn)
      change(() => shown.list.firstElementChild?.remove())
    },
    ['Rye'],
  ],
  [
    'has moved in a list that has only just come',
    async (shown) => {
      const { box, list } = shown
      list.remove()
      change(() => box.append(list))
      await new Promise(whenDrawn)
      addRow(shown)
    },
    [],
  ],
  [
    'has moved in a form that asks for the number of children',
    (shown) => {
      const form = document.createElement('form')
      form.innerHTML = '<input name="children" type="hidden">'
      shown.list.replaceWith(form)
      form.append(shown.list)
      addRow(shown)
    },
    [],
  ],
  [
    'is made anew whenever something changes',
    ({ list }) =>
      change(() => {
        for (const row of list.children) row.replaceWith(row.cloneNode(true))
      }),
    ['Rye'],
  ],
  [
    'is made anew in the place of another',
    ({ list }) =>
      change(() => {
        list.innerHTML = rowOf('New') + list.innerHTML
      }),
    [],
  ],
  [
    'the wheel still moves while others change something',
    (shown) => {
      shown.list.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))
      change(() => {})
      scroll(shown)
    },
    ['Rye'],
  ],
  [
    'the page has scrolled by itself',
    (shown) => {
      change(() => {})
      scroll(shown)
    },
    [],
  ],
  [
    'others have moved in the press before it',
    async (shown) => {
      const tea = shown.list.querySelector('button') as Element
      send('pointerdown', tea)
      addRow(shown)
      await new Promise(whenDrawn)
      // The new row is under the pointer by now, so that neither is clicked.
      for (const type of ['pointerup', 'click']) send(type, shown.list)
    },
    [],
  ],
])('a press on a row that %s', async ([, happen, taken]) => {
  const shown = showList()
  const beganAt = performance.now()
  await happen(shown)
  press('Rye', beganAt)
  expect(shown.pressed).toEqual(taken)
})

test('a link still leads where it did when the menu around it has been made anew', () => {
  const { list, pressed } = showList()
  const menu = (current: string) =>
    ['Guides', 'Forms'].map(
      (name) =>
        `<li${name === current ? ' class="current"' : ''} style="height: 40px"><a href="/${name}">${name}</a></li>`,
    )
  list.innerHTML = menu('Forms').join('')
  list.addEventListener('click', (event) => {
    event.preventDefault()
    pressed.push((event.target as Element).textContent)
  })
  change(() => {
    list.innerHTML = menu('Guides').join('')
  })
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) {
    send(type, list.querySelector('[href="/Forms"]') as Element)
  }
  expect(pressed).toEqual(['Forms'])
})

test('a drag ends where it is let go, also on what has just moved there', () => {
  const shown = showList()
  const [first, second] = shown.list.querySelectorAll('button')
  const ended: string[] = []
  const listening = new AbortController()
  onTestFinished(() => listening.abort())
  for (const type of ['pointerup', 'mouseup']) {
    window.addEventListener(type, () => ended.push(type), { signal: listening.signal })
  }
  for (const type of ['pointerdown', 'mousedown']) send(type, first as Element)
  addRow(shown)
  for (const type of ['pointerup', 'mouseup']) send(type, second as Element)
  expect(ended).toEqual(['pointerup', 'mouseup'])
})

test.for([
  ['whoever has pressed a row drags no other one that has come there since', 'dragstart'],
  ['what somebody drops lands on nothing that has just come there', 'drop'],
] as const)('%s', ([, type]) => {
  const shown = showList()
  const taken: unknown[] = []
  shown.box.addEventListener(type, ({ target }) => taken.push((target as Element).textContent))
  const rye = shown.list.querySelectorAll('button')[1] as Element
  const { x, y } = rye.getBoundingClientRect()
  const drag = () => send(type, document.elementFromPoint(x + 5, y + 5) as Element)
  send('pointerdown', rye)
  drag()
  addRow(shown)
  drag()
  expect(taken).toEqual(['Rye'])
})
