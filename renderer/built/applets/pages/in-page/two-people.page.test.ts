// Two people at once in pages of the kinds that models write.
import { PRETEND_RECORD, pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { attachPageBridge } from '../bridge/attach-page-bridge'
import { injectPageBridge } from '../bridge/inject-page-bridge'

const STOCK = [
  { name: 'Marchew', qty: 10, price: 12.5, total: 125, note: '', status: 'open' },
  { name: 'Buraki', qty: 20, price: 4, total: 80, note: '', status: 'open' },
]

/** A page that draws all of its markup anew at each change, the least first. */
const drawing = (markup: string, script: string) => `<div id="app"></div><script>
  let rows = []
  const $ = (id) => document.getElementById(id)
  const draw = () => { $('app').innerHTML = \`${markup}\` }
  async function load() {
    rows = (await orvek.rows('stock')).rows.toSorted((one, other) => one.qty - other.qty)
    draw()
  }
  ${script}
  orvek.subscribe('stock', load).then(load)
</script>`

const FORM_IN_ROW = drawing(
  `\${rows.map((row) => row._id === edited
    ? \`<p><input id="name" value="\${row.name}"><input id="qty" type="number" value="\${row.qty}"><textarea id="note">\${row.note}</textarea>
        <select id="status"><option>open<option>sent</select><button id="save" onclick="save('\${row._id}')">Save</button></p>\`
    : \`<p>\${row.name} \${row.qty} <button class="edit" onclick="edit('\${row._id}')">Edit</button></p>\`).join('')}`,
  `let edited
  function edit(id) { edited = id; draw() }
  async function save(id) {
    const row = rows.find((one) => one._id === id)
    const [name, qty, note, status] = ['name', 'qty', 'note', 'status'].map((key) => $(key).value)
    await orvek.update('stock', row, { name, qty: Number(qty), note, status, total: qty * row.price })
    edited = undefined
    load()
  }`,
)
const ADD_FORM = drawing(
  `<h1>Stock</h1>\${rows.reduce((sum, { qty }) => sum + qty, 0)} kg
  <form onsubmit="add(event)"><input name="name"><input name="qty" type="number"><input name="note"><button>Add</button></form>
  \${rows.map(({ name, qty }) => \`<p>\${name} \${qty}</p>\`).join('')}`,
  `async function add(event) {
    event.preventDefault()
    const { name, qty, note } = Object.fromEntries(new FormData(event.target))
    await orvek.create('stock', { name, qty: Number(qty), note })
  }`,
)
const SAVE_LEFT = `async function save(row, key, value) { if (row[key] !== value) await orvek.update('stock', row, { [key]: value }) }`
const FIELDS = drawing(
  `\${rows.map((row) => \`<p data-id="\${row._id}"><input name="name" value="\${row.name}"><input name="note" value="\${row.note}"></p>\`).join('')}`,
  `${SAVE_LEFT}
  $('app').onchange = ({ target }) =>
    save(rows.find((row) => row._id === target.parentElement.dataset.id), target.name, target.value)`,
)
const FIELDS_BY_PLACE = drawing(
  `\${rows.map((row, at) => \`<p><input value="\${row.name}"><input name="note" onchange="save(rows[\${at}], 'note', this.value)" value="\${row.note}"></p>\`).join('')}`,
  SAVE_LEFT,
)
const CELLS = drawing(
  `\${rows.map((row) => \`<p data-id="\${row._id}"><b contenteditable>\${row.name}</b> <i contenteditable>\${row.note}</i></p>\`).join('')}`,
  `${SAVE_LEFT}
  $('app').addEventListener('focusout', ({ target }) =>
    save(rows.find((row) => row._id === target.parentElement.dataset.id), target.localName === 'b' ? 'name' : 'note', target.textContent))`,
)
const SCANNER = drawing(
  `<input id="code" oninput="take(this.value)">\${rows.map(({ name, qty }) => \`<p>\${name} \${qty}</p>\`).join('')}`,
  `async function take(code) {
    const row = rows.find(({ _id }) => _id === 'stock-' + code.slice(2))
    if (row) await orvek.update('stock', row, { qty: row.qty + 1 })
  }`,
)
/** Its form stays as it is. */
const windowIn = (
  place: string,
) => `<${place}><input id="qty" type="number"><input id="price" type="number" step="0.01"><input id="note">
  <button type="button" id="save">Save</button><button type="button" id="count">Count</button></${place}>
  ${drawing(
    `\${rows.map((row, at) => \`<p>\${row.name} \${row.qty} \${row.price} <button class="edit" onclick="edit(\${at})">Edit</button></p>\`).join('')}`,
    `let row
    function edit(at) { row = rows[at]; for (const key of ['qty', 'price', 'note']) $(key).value = row[key] }
    const read = () => ({ qty: Number($('qty').value), price: Number($('price').value), note: $('note').value })
    $('save').onclick = () => orvek.update('stock', row, { ...read(), saved_at: new Date().toISOString() })
    $('count').onclick = () => orvek.update('stock', row, { ...read(), total: read().qty * read().price })`,
  )}`
const MOVES = drawing(
  `\${rows.map((row, at) => \`<p>\${row.name} \${row.qty} <button class="move" onclick="move(rows[\${at}], rows[\${at + 1}])">Move</button>
    <button class="more" data-version="\${row._version}" onclick="more(\${at}, this.dataset.version)">+</button></p>\`).join('')}`,
  `async function move(from, to) {
    await orvek.update('stock', from, { qty: from.qty - 2 })
    await orvek.update('stock', to, { qty: to.qty + 2 })
    await orvek.update('stock', to, { note: from.name + ': ' + (from.qty - 2) })
  }
  const more = (at, version) => orvek.update('stock', rows[at]._id, { qty: rows[at].qty + 1 }, version)`,
)
/** Enter sends, as in a chat. */
const CHAT = drawing(
  `<textarea id="text" onkeydown="send(event)"></textarea>\${rows.map(({ name }) => \`<p>\${name}</p>\`).join('')}`,
  `function send(event) {
    if (event.key !== 'Enter') return
    event.preventDefault()
    orvek.create('stock', { name: $('text').value })
  }`,
)
const AT_MOST_TEN = drawing(
  `<input id="qty" type="number" value="\${qty}" onchange="take(this.value)"><button onclick="save()">Save</button>
  \${rows.map(({ name }) => \`<p>\${name}</p>\`).join('')}`,
  `let qty = 10
  function take(value) { qty = Math.min(10, value); draw() }
  const save = () => orvek.update('stock', rows[1], { qty: Number($('qty').value) })`,
)
/** A double press on a note opens it. Enter saves it, and whoever leaves it drops what they have typed. */
const NOTES = drawing(
  `\${rows.map((row, at) => \`<p>\${row.name} \${at === edited
    ? \`<input id="note" value="\${row.note}" onblur="edit()" onkeydown="event.key === 'Enter' && save(this.value)">\`
    : \`<i ondblclick="edit(\${at})">\${row.note}</i>\`}</p>\`).join('')}<input>`,
  `let edited
  function edit(at) { edited = at; draw(); $('note')?.focus() }
  const save = (note) => orvek.update('stock', rows[edited], { note })`,
)
/** Counts by itself, and saves once nobody has pressed for a moment. */
const COUNTER = drawing(
  `\${rows.map((row, at) => \`<p>\${row.name} <button onclick="more(rows[\${at}])">+</button></p>\`).join('')}`,
  `let timer
  function more(row) {
    row.qty += 1
    clearTimeout(timer)
    timer = setTimeout(() => orvek.update('stock', row, { qty: row.qty }), 50)
  }`,
)
const TICKS = drawing(
  `<form onsubmit="add(event)"><input id="name"><button>Add</button></form>
  \${rows.map((row, at) => \`<p><input class="sent" type="checkbox" onchange="tick(rows[\${at}])" \${row.status === 'sent' ? 'checked' : ''}>\${row.name}</p>\`).join('')}`,
  `const tick = (row) => orvek.update('stock', row, { status: 'sent' })
  function add(event) { event.preventDefault(); orvek.create('stock', { name: $('name').value, status: 'open' }) }`,
)
/** One form for whichever row. */
const SAME_FORM = `<dialog><input id="note"><select id="status"><option>open<option>sent</select><button id="save">Save</button></dialog>
  ${drawing(
    `\${rows.map((row, at) => \`<p>\${row.name} <button class="edit" onclick="edit(\${at})">Edit</button></p>\`).join('')}`,
    `let row
    function edit(at) {
      row = rows[at]
      for (const key of ['note', 'status']) $(key).value = row[key]
      document.querySelector('dialog').showModal()
    }
    $('save').onclick = () => {
      orvek.update('stock', row, { note: $('note').value, status: $('status').value })
      document.querySelector('dialog').close()
    }`,
  )}`
/** One card for all rows, which says nothing of its own. */
const cardBy = (chooser: string, step: string) =>
  `${chooser}${drawing(
    `<h2>Note</h2><textarea id="note">\${rows[at].note}</textarea><button onclick="save()">Save</button>\${rows.map(({ name }) => \`<p>\${name}</p>\`).join('')}`,
    `let at = 0
  const save = () => orvek.update('stock', rows[at], { note: $('note').value })
  ${step}`,
  )}`
const CHOSEN = '<select id="who"><option>0<option>1</select>'
/** Asks for its rows once news pauses. */
const PAUSING = `<div id="form"></div><script>
  let pause
  async function load() {
    const { rows } = await orvek.rows('stock')
    document.querySelector('#form').innerHTML = '<input id="name"><input id="note"><button onclick="add()">Add</button>' +
      rows.map(({ name, qty }) => '<p>' + name + ' ' + qty + '</p>').join('')
  }
  const add = () => orvek.create('stock', { name: document.querySelector('#name').value, note: document.querySelector('#note').value })
  orvek.subscribe('stock', () => { clearTimeout(pause); pause = setTimeout(load) }).then(load)
</script>`
/** Shows what it has added without reading it. */
const LIST = `<input id="name"><button id="add">Add</button><ul></ul><script>
  document.querySelector('#add').onclick = async () => {
    const { name } = await orvek.create('stock', { name: document.querySelector('#name').value })
    document.querySelector('ul').append(document.createElement('li'), name)
  }
  orvek.rows('stock').then(() => document.body.append('Marchew'))
</script>`

async function open(html: string) {
  const sources = [{ alias: 'stock', table_id: 't', organization_id: 'organization-1' }]
  const record = { ...PRETEND_RECORD, id: crypto.randomUUID(), sources }
  const { channel, data } = pretendHost({ record, tables: { stock: STOCK } })
  const refused: string[] = []
  const frame = document.body.appendChild(document.createElement('iframe'))
  frame.style.cssText = 'width: 900px; height: 600px'
  const close = attachPageBridge(frame, {
    nonce: 'page',
    data: { channel, record },
    onCallFailed: (_, { code }) => refused.push(code),
  })
  onTestFinished(() => {
    close()
    frame.remove()
  })
  frame.srcdoc = injectPageBridge(html, 'page', 'scripts')
  const content = () => frame.contentDocument as Document
  await expect.poll(() => content().body?.innerHTML).toMatch(/(?<!`.*)Marchew/)
  await userEvent.click(frame)

  const find = (selector: string, nth = 0) => content().querySelectorAll<HTMLInputElement>(selector)[nth]
  return {
    channel,
    refused,
    find,
    press: (selector: string, nth?: number) => find(selector, nth)?.click(),
    async type(keys: string, selector?: string, nth?: number) {
      if (selector) find(selector, nth)?.focus()
      if (selector) find(selector, nth)?.select?.()
      await userEvent.keyboard(keys)
    },
    /** Until the page has drawn that. */
    async colleague(id: string, patch: object) {
      const shown = find('p')
      data.write('stock', id, { ...patch })
      await expect.poll(() => shown?.isConnected).toBe(false)
    },
    stored: (...keys: (keyof (typeof STOCK)[number])[]) =>
      data.rows('stock').map((row) => keys.map((key) => row[key]).join(' ')),
  }
}
type Page = Awaited<ReturnType<typeof open>>
type Key = keyof (typeof STOCK)[number]

/** Goes on to the next row with a note that was not saved, and writes another one there. */
async function goOn({ find, type, press }: Page, step: () => unknown): Promise<void> {
  await type('dla szkoły', '#note')
  const field = find('#note')
  await step()
  await expect.poll(() => field?.isConnected).toBe(false)
  find('#note')?.focus()
  await type('{End}sok')
  press('button')
}

test.for<
  [what: string, html: string, act: (page: Page) => Promise<unknown>, keys: readonly Key[], stored: readonly string[]]
>([
  [
    'all that was written and chosen in a form of a row is saved',
    FORM_IN_ROW,
    async ({ press, type, colleague }) => {
      press('.edit', 1)
      await type('Buraki młode{Tab}25{Tab}dla szkoły{Tab}s{Tab}', '#name')
      await colleague('stock-1', { qty: 11 })
      press('#save')
    },
    ['name', 'qty', 'note', 'status'],
    ['Marchew 11  open', 'Buraki młode 25 dla szkoły sent'],
  ],
  [
    'a new row has its words in their own fields, beside a sum',
    ADD_FORM,
    async ({ type, colleague }) => {
      await type('Dynie{Tab}5', '[name=name]')
      await colleague('stock-1', { qty: 11 })
      await type('0{Tab}z sadu{Enter}')
    },
    ['name', 'qty', 'note'],
    ['Marchew 11 ', 'Buraki 20 ', 'Dynie 50 z sadu'],
  ],
  [
    'what is typed in a field stays in its row, which goes elsewhere',
    FIELDS,
    async ({ type, colleague }) => {
      await type('dla Ma', '[name=note]')
      await colleague('stock-1', { qty: 25 })
      await type('rty{Tab}')
    },
    ['name', 'note'],
    ['Marchew dla Marty', 'Buraki '],
  ],
  [
    'it goes to no other row where the page knows rows by their places',
    FIELDS_BY_PLACE,
    async ({ type, colleague }) => {
      await type('dla Ma', '[name=note]')
      await colleague('stock-1', { qty: 25 })
      await type('rty{Tab}')
      // Were it saved, it would be by then.
      await type('sok{Tab}', '[name=note]', 1)
    },
    ['name', 'note'],
    ['Marchew sok', 'Buraki '],
  ],
  [
    'what is typed in a cell goes on where it was',
    CELLS,
    async ({ find, type, colleague }) => {
      find('i')?.focus()
      await type('dla Mty{ArrowLeft}{ArrowLeft}a')
      await colleague('stock-1', { qty: 25 })
      await type('r')
      find('b')?.focus()
    },
    ['name', 'note'],
    ['Marchew dla Marty', 'Buraki '],
  ],
  [
    'each scanned code counts, also without Enter',
    SCANNER,
    async ({ type, find, stored }) => {
      for (const [code, qty] of [
        ['001', 11],
        ['002', 21],
        ['001', 12],
      ] as const) {
        await type(code, '#code')
        await expect.poll(() => stored('qty').join()).toContain(qty)
        await expect.poll(() => find('#code')?.value).toBe('')
      }
    },
    ['qty'],
    ['12', '21'],
  ],
  [
    'a new price stays beside a note, where the page adds the time',
    windowIn('div'),
    async ({ press, type, colleague }) => {
      press('.edit')
      await type('pilne', '#note')
      await colleague('stock-1', { price: 13 })
      press('#save')
    },
    ['price', 'note'],
    ['13 pilne', '4 '],
  ],
  [
    'what a page writes down of a row is what it has worked out',
    MOVES,
    async ({ press }) => press('.move'),
    ['qty', 'note'],
    ['8 ', '22 Marchew: 8'],
  ],
  [
    'a button that keeps the version in its markup is pressed twice',
    MOVES,
    async ({ press }) => {
      press('.more')
      press('.more')
    },
    ['qty'],
    ['12', '20'],
  ],
  [
    'what was sent by Enter is not in the field for the next',
    CHAT,
    async ({ type, find, colleague }) => {
      await type('Dynie{Enter}', '#text')
      await expect.poll(() => find('p', 2)).toBeTruthy()
      await colleague('stock-1', { qty: 11 })
      await type('{End}Gruszki{Enter}', '#text')
    },
    ['name'],
    ['Marchew', 'Buraki', 'Dynie', 'Gruszki'],
  ],
  [
    'a number that the page has corrected stays so',
    AT_MOST_TEN,
    async ({ type, press, find }) => {
      const field = find('#qty')
      await type('99{Tab}', '#qty')
      await expect.poll(() => field?.isConnected).toBe(false)
      press('button')
    },
    ['qty'],
    ['10', '10'],
  ],
  [
    'a note that was dropped is not there when its field is opened again',
    NOTES,
    async ({ type, find }) => {
      const open = () => find('i')?.dispatchEvent(new MouseEvent('dblclick'))
      open()
      await type('dla Ewy{Tab}')
      await expect.poll(() => find('#note')).toBeUndefined()
      open()
      await type('{End}!{Enter}')
    },
    ['note'],
    ['!', ''],
  ],
  [
    'each press counts where the page saves a moment later',
    COUNTER,
    async ({ channel, press }) => {
      const { update } = channel.data
      const [isSent, isOnline] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
      channel.data.update = async (...given) => {
        isSent.resolve()
        await isOnline.promise
        return update(...given)
      }
      press('button')
      await isSent.promise
      press('button')
      isOnline.resolve()
    },
    ['qty'],
    ['12', '20'],
  ],
  [
    'a tick takes nothing of a half-written form',
    TICKS,
    async ({ type, find }) => {
      await type('Dynie', '#name')
      const tick = find('.sent')
      tick?.focus()
      tick?.click()
      await expect.poll(() => tick?.isConnected).toBe(false)
      await type('{End}{Enter}', '#name')
    },
    ['name', 'status'],
    ['Marchew sent', 'Buraki open', 'Dynie open'],
  ],
  [
    'a form that has shown another row saves only what was typed for this one',
    SAME_FORM,
    async ({ press, type, colleague }) => {
      await colleague('stock-2', { status: 'sent' })
      for (const row of [1, 0]) {
        press('.edit', row)
        await type('pilne', '#note')
        if (row === 0) await colleague('stock-1', { status: 'sent' })
        press('#save')
      }
    },
    ['note', 'status'],
    ['pilne sent', 'pilne sent'],
  ],
  [
    'a form stays as it was written where the page waits for a pause in the news',
    PAUSING,
    async ({ type, colleague, press }) => {
      await type('Dynie{Tab}z sa', '#name')
      await colleague('stock-1', { qty: 11 })
      await type('du')
      press('button')
    },
    ['name', 'note'],
    ['Marchew ', 'Buraki ', 'Dynie z sadu'],
  ],
  ...(
    [
      ['chosen from a list', CHOSEN, `$('who').onchange = () => { at = $('who').value; load() }`],
      [
        'drawn with the next frame',
        CHOSEN,
        `$('who').onchange = () => { at = $('who').value; requestAnimationFrame(draw) }`,
      ],
      [
        'found by what is typed',
        '<input id="who">',
        `$('who').oninput = () => setTimeout(() => { at = $('who').value; load() })`,
      ],
      [
        'opened by a press beside the card',
        '<h1 id="who">Next</h1>',
        `$('who').onclick = () => setTimeout(() => { at = 1; draw() })`,
      ],
    ] as const
  ).map(
    ([what, chooser, step]): [string, string, (page: Page) => Promise<unknown>, readonly Key[], readonly string[]] => [
      `a note that was not saved is not in the next row, ${what}`,
      cardBy(chooser, step),
      (page) => goOn(page, () => (chooser.includes('h1') ? page.press('#who') : page.type('1', '#who'))),
      ['name', 'note'],
      ['Marchew ', 'Buraki sok'],
    ],
  ),
])('beside a colleague, %s', async ([, html, act, keys, expected]) => {
  const page = await open(html)
  await act(page)
  await expect.poll(() => page.stored(...keys)).toEqual(expected)
  expect(page.refused).toEqual([])
})

test.for<[what: string, html: string, act: (page: Page) => Promise<unknown>]>([
  [
    'a note in a form that is drawn anew',
    FORM_IN_ROW,
    async ({ press, type, colleague }) => {
      press('.edit')
      await type('dla szk', '#note')
      await colleague('stock-1', { note: 'kruche' })
      await type('oły')
      press('#save')
    },
  ],
  [
    'a total of a price that is another one by now',
    windowIn('form'),
    async ({ press, type, colleague }) => {
      press('.edit')
      await type('12', '#qty')
      await colleague('stock-1', { price: 13, note: 'kruche' })
      press('#count')
    },
  ],
])('whoever saves %s over a colleague is asked first', async ([, html, act]) => {
  const page = await open(html)
  await act(page)
  await expect.poll(() => page.refused).toEqual(['stale_write'])
  expect(page.stored('qty', 'total', 'note')[0]).toBe('10 125 kruche')
})

test('what was added once is shown once, where somebody has pressed again on a slow network', async () => {
  const { channel, find, press, type, stored } = await open(LIST)
  const { create } = channel.data
  const isOnline = Promise.withResolvers<void>()
  channel.data.create = (...given) => isOnline.promise.then(() => create(...given))
  await type('Dynie', '#name')
  press('#add')
  press('#add')
  isOnline.resolve()
  await expect.poll(() => find('ul')?.textContent).toBe('Dynie')
  await type('Gruszki', '#name')
  press('#add')
  await expect.poll(() => find('ul')?.textContent).toBe('DynieGruszki')
  expect(stored('name')).toEqual(['Marchew', 'Buraki', 'Dynie', 'Gruszki'])
})
