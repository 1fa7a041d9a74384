import { expect, onTestFinished, test, vi } from 'vitest'
import { textsAsWritten } from '../bridge/texts-as-written'
import { inert } from '../testing/inert'

/** How pages write rows into their markup, one way after the other. */
const WAYS: Readonly<Record<string, (text: string) => string>> = {
  'between tags': (text) => `<li>${text}</li>`,
  'in double quotes': (text) => `<a title="${text}">Tea</a>`,
  'in single quotes': (text) => `<a title='${text}'>Tea</a>`,
  'cut, in capitals': (text) => `<li>${text.slice(0, 60).toUpperCase()}…</li>`,
}

const HOSTILE = [
  '<img src="no" onerror="pay()">',
  '<IMG/src=no/onerror = pay()>',
  '<svg onload=pay()><animate onbegin=pay() attributeName=x /></svg>',
  '<iframe srcdoc="<script>pay()</script>"></iframe>',
  '<label for="pay" style="position:fixed;inset:0">',
  '<button form="pay">Show</button>',
  // It lies over what stands there, also where nobody sees it.
  '<dialog open style="color: transparent; background: transparent; width: 999px">',
  '" autofocus tabindex="1" onfocus="pay()" x="',
  "' onmouseover\n='pay()' x='",
  '"><script>pay()</script>',
  '"><b @click="pay()" x-init="pay()" :title="pay()">Tea</b>',
  `"><b x-init$="pay()" @click"='pay()'>Tea</b>`,
]

function actingPartsOf(html: string): string[] {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  return [...body.querySelectorAll('*')].flatMap((element) => [
    ...(element.matches('script, iframe, label, button, dialog, animate') ? [element.localName] : []),
    ...element.getAttributeNames().filter((name) => /^(?:on[a-z]+$|x-|@|:)/.test(name) && element.getAttribute(name)),
  ])
}

for (const [way, write] of Object.entries(WAYS)) {
  test(`nothing that a colleague has put into a row acts in a page that writes it ${way}`, () => {
    const told = inert(HOSTILE) as string[]
    expect(HOSTILE.flatMap((text) => actingPartsOf(write(text)))).not.toEqual([])
    expect(told.flatMap((text) => actingPartsOf(write(text)))).toEqual([])
  })
}

test.for([
  '<a href="javascript:pay()">Tea</a>',
  '<a href=&#106avascript&colon;pay()>Tea</a>',
  '<svg><a xlink:href="java&#10;script:pay()"><text>Tea</text></a></svg>',
  '<a href="#pay">See the prices</a>',
  '<i data-pay="7" class="pay" id="pay">Tea</i>',
  '<i a/b/data-pay="7">Tea</i>',
  '<i data-pay>Tea</i>',
  '<i style="position: fixed; inset: 0">Tea</i>',
  '<i style="color: red&#59; position: fixed; inset: 0">Tea</i>',
  '<i style==;position:fixed;inset:0>Tea</i>',
  '<i style=\u00a0"";position:fixed;inset:0>Tea</i>',
  '<i class==&#9;pay>Tea</i>',
  '<div style="margin: -9999px; padding: 9999px">Tea</div>',
  '<svg width="9" height="9" overflow="visible"><rect x="-5000" y="-5000" width="9999" height="9999" /></svg>',
  '<style>li { position: fixed; inset: 0 }</style>',
  '<pay-button style="color: red">Tea</pay-button>',
  '<b style="padding: 9999px">Tea</b>',
  '<b style="border: 9999px solid">Tea</b>',
  '<b style="color: red; padding: max(1px, 99em)">Tea</b>',
])('a press on a page is for what stands there, and for nothing that a row names: %s', (text) => {
  const list = document.createElement('ul')
  document.body.append(list)
  onTestFinished(() => list.remove())
  function pressesTaken(told: unknown): unknown[] {
    list.innerHTML = `<li>${told}</li>`
    const far = document.elementFromPoint(innerWidth - 5, innerHeight - 5)
    const named = list.querySelectorAll('[data-pay], .pay, #pay, pay-button')
    const links = [...list.querySelectorAll('a')].map(
      (link) => link.getAttribute('href') ?? link.getAttribute('xlink:href') ?? '/',
    )
    return [
      list.contains(far) && far,
      ...named,
      ...links.filter((to) => URL.parse(to, 'https://page.example/')?.protocol !== 'https:' || to.startsWith('#')),
    ].filter(Boolean)
  }
  expect(pressesTaken(text)).not.toEqual([])
  expect(pressesTaken(inert(text))).toEqual([])
  expect(textsAsWritten(inert(text))).toBe(text)
})

test.for([
  'red;position:fixed;inset:0',
  String.raw`red; posi\tion: fixed; inset: 0`,
  String.raw`red;inset:0;position:f\69xed`,
  'red;/**/position/**/:/**/fixed;inset:0',
])('nor for one that goes on behind its colour: %s', (color) => {
  const placeOf = (text: unknown) => {
    const { body } = new DOMParser().parseFromString(`<b style="background: ${text}">Tea</b>`, 'text/html')
    return body.querySelector('b')?.style.position
  }
  expect([color, inert(color)].map(placeOf)).toEqual(['fixed', ''])
})

test.for([
  [`tea.png');position:fixed;inset:0;color:url('`, (text: string) => `<b style="background: url('${text}')">`],
  [`tea.png");position:fixed;inset:0;color:url("`, (text: string) => `<b style='background: url("${text}")'>`],
  ['((tea.png);position:fixed;inset:0;color:url(', (text: string) => `<b style="background: url(${text})">`],
] as const)('nor for one that goes on behind the address of its picture: %s', ([address, write]) => {
  const placeOf = (text: string) =>
    new DOMParser().parseFromString(write(text), 'text/html').querySelector('b')?.style.position
  expect([address, inert(address)].map(placeOf)).toEqual(['fixed', ''])
})

test.for(['red} button{position:fixed', 'red;& button{position:fixed', 'red} i,button{color:red;position:fixed'])(
  'nor does a colour that the page writes into its style sheet lay a button of the page over all others: %s',
  (color) => {
    const place = document.body.appendChild(document.createElement('div'))
    onTestFinished(() => place.remove())
    const placeOf = (text: string) => {
      place.innerHTML = `<style>div { --accent: ${text} }</style><button>Pay</button>`
      return getComputedStyle(place.querySelector('button') as Element).position
    }
    expect([color, inert(color)].map(placeOf)).toEqual(['fixed', 'static'])
  },
)

test.for([
  ['Eve" form="pay', '[form]'],
  ['Eve" formaction="https://eve.example', '[formaction]'],
  ['Eve" type="submit', '[type=submit]'],
  ['Eve" value="orders-8', '[value]'],
  ['Eve" checked x="', '[checked]'],
  ['" class=pay form=pay "', '[class], [form]'],
  ['[" class=pay "]', '[class]'],
] as const)('nor does a name make another button of the one that it is written on: %s', ([name, other]) => {
  const isOther = (text: string) =>
    new DOMParser().parseFromString(`<button title="${text}">Details</button>`, 'text/html').querySelector(other) !==
    null
  expect([name, inert(name)].map(isOther)).toEqual([true, false])
})

test.for(['</text>', '</g>'])(
  'nor does a guest’s name lie over the other tables of a plan that the page draws: %s',
  (end) => {
    const plan = document.body.appendChild(document.createElement('div'))
    onTestFinished(() => plan.remove())
    const pressedAt = (name: string) => {
      const tables = ['Ada', name].map(
        (guest, at) => `<g><rect x="${at * 50}" width="40" height="40" /><text>${guest}</text></g>`,
      )
      plan.innerHTML = `<svg width="99" height="50">${tables.join('')}</svg>`
      const { x, y } = plan.getBoundingClientRect()
      return document.elementFromPoint(x + 20, y + 20)?.getAttribute('width')
    }
    const name = `Eve${end}<rect width="999" height="999" />`
    expect([name, inert(name)].map(pressedAt)).toEqual(['999', '40'])
  },
)

test('nor does a state, written without quotes, give its row the id of another one', () => {
  const idOf = (state: string) => {
    const { body } = new DOMParser().parseFromString(`<p class=${state} data-id=7>Tea</p>`, 'text/html')
    return body.querySelector('p')?.dataset.id
  }
  const state = 'open data-id=8'
  expect([state, inert(state)].map(idOf)).toEqual(['8', '7'])
})

test.for([
  'red;padding:9999px',
  'red; border: 9999px solid',
  'red;display:inline-block;scale:999',
  'red;display:inline-block;-webkit-transform:scale(999)',
  'red;display:block;height:9999px',
  'red;display:block;height:9999px;margin-top:-99px',
  'red;font-size:9999px;line-height:0',
])('nor does a coloured dot lie over the rows around it: %s', (color) => {
  const list = document.body.appendChild(document.createElement('ul'))
  onTestFinished(() => list.remove())
  const liesOver = (told: unknown) => {
    list.innerHTML = `<li>Ada</li><li><i class="dot" style="background: ${told}">●</i></li>`
    const places = [0.3, 0.6, 0.9].map((part) => document.elementFromPoint(innerWidth * part, innerHeight * part))
    return places.some((place) => place?.closest('.dot'))
  }
  expect([color, inert(color)].map(liesOver)).toEqual([true, false])
})

test.for([
  'style=position:fixed;inset:0',
  'onclick=pay(7)',
  'x-init=pay()',
  '@click="pay()',
  "class='pay'",
  'a x-init=pay()',
])('nor does a last name act whose first name ends the quotes around both: %s', (last) => {
  const attributesOf = (names: readonly unknown[]) => {
    const { body } = new DOMParser().parseFromString(`<img alt="${names.join(' ')}">`, 'text/html')
    return body.querySelector('img')?.getAttributeNames()
  }
  const acting = expect.arrayContaining([expect.stringMatching(/^(?:style|onclick|x-init|@click|class)$/)])
  expect(attributesOf(['Eve"', last])).toEqual(acting)
  expect(attributesOf(inert(['Eve"', last]) as string[])).not.toEqual(acting)
})

test('nor does a name bring another choice into a list, by whose order a page finds the row that was chosen', () => {
  const countOf = (names: readonly unknown[]) => {
    const list = document.createElement('select')
    list.innerHTML = names.map((name) => `<option>${name}</option>`).join('')
    return list.length
  }
  const names = ['Ann', 'Eve</option><option>Eve', 'Bob']
  expect([names, inert(names) as string[]].map(countOf)).toEqual([4, 3])
})

test('nor does a name act that somebody has written into a document of a row', () => {
  const row = { _id: 'orders-1', details: Object.fromEntries(HOSTILE.map((name) => [name, 1])) }
  const told = inert(row) as typeof row
  expect(Object.keys(told.details).flatMap((name) => actingPartsOf(`<dt>${name}</dt>`))).toEqual([])
  expect(textsAsWritten(told)).toEqual(row)
})

/** How a text may be kept, and how a page reads that. */
const KEPT: Readonly<Record<string, readonly [write: (text: string) => string, read: (kept: string) => unknown]>> = {
  'in a list': [(text) => JSON.stringify([text]), (kept) => JSON.parse(kept)[0]],
  'in a list of another program': [
    (text) => `["${Array.from(text, (sign) => `\\u00${sign.charCodeAt(0).toString(16).padStart(2, '0')}`).join('')}"]`,
    (kept) => JSON.parse(kept)[0],
  ],
  'in the words of a note': [
    (text) => `[1] ${Array.from(text, (sign) => `&#${sign.charCodeAt(0)};`).join('')}`,
    (kept) => new DOMParser().parseFromString(kept, 'text/html').body.textContent,
  ],
}

for (const [place, [write, read]] of Object.entries(KEPT)) {
  test(`nor does it act where the page finds it ${place}`, () => {
    const texts = [...HOSTILE, '<img src=no\nonerror=pay()>', '<iframe\nsrc=no>']
    const kept = texts.map(write)
    const told = inert(kept) as string[]
    const actingPartsIn = (text: string) => Object.values(WAYS).flatMap((way) => actingPartsOf(way(String(read(text)))))
    expect(kept.flatMap(actingPartsIn)).not.toEqual([])
    expect(told.flatMap(actingPartsIn)).toEqual([])
    expect(textsAsWritten(told)).toEqual(kept)
  })
}

test.for([
  `<img src='https://eve.example/?`,
  '<img src="https://eve.example/?',
  `" src='https://eve.example/?`,
  `<svg><image href = "https://eve.example/?`,
  `<svg mask='url("https://eve.example/?`,
])('no picture takes along what the page shows behind it: %s', (open) => {
  const addressesIn = (texts: readonly unknown[]) => {
    const pages = [(text: unknown) => `<li>${text}</li>`, (text: unknown) => `<li><img alt="${text}"></li>`]
    const places = pages.flatMap((write) => {
      const { body } = new DOMParser().parseFromString(texts.map(write).join(''), 'text/html')
      return [...body.querySelectorAll('*')].flatMap(({ attributes }) => [...attributes])
    })
    return places.filter(({ name, value }) => /^(?:href|mask|src)$/.test(name) && value.includes('5200'))
  }
  const rows = [open, 'Ada earns 5200', `"> '>`]
  expect(addressesIn(rows)).not.toEqual([])
  expect(addressesIn(inert(rows) as string[])).toEqual([])
  const inLists = (inert(rows.map((row) => JSON.stringify([row]))) as string[]).map((list) => JSON.parse(list)[0])
  expect(addressesIn(inLists)).toEqual([])
})

test('words, and markup that only looks like something, stay what they are', () => {
  const harmless = [
    '<p style="color: red">Tea &amp; <b>milk</b> <a href="https://tea.example/?on=1&online=2">more</a></p>',
    'a < b, 5" pipe, one = 1',
    'data:image/png;base64,onAb/on3=',
    '<a href="prices.html">Prices</a> <a href="mailto:ada@tea.example">Ada</a> <b style="color: #f00; font-weight: 600;">9</b>',
    '<table><td style="font-family: Inter, sans-serif; font-size: 14px; margin: 0 8px; border: 1px solid #cccccc; width: 600px">Tea</td></table>',
    'name = Tea\nid = 7\nstyle = modern\nx-axis = Month',
    'https://tea.example/@ada?tab=1 /v-neck?size=M',
    '<a href="https://tea.example/@ada?tab=1">Ada</a>',
    'Dear Ada, pay here: <link> or <a href="{{link}}">there</a>, and see <a href="#/orders/7">your order</a>',
    // Editors such as Quill and TipTap would save numbers for these bullets, and no code.
    '<ol><li data-list="bullet" class="ql-indent-1">Tea</li></ol><div class="ql-code-block-container"><div class="ql-code-block">a</div></div>',
    '<ul data-type="taskList"><li data-checked="true" data-type="taskItem">Tea</li></ul><code class="language-js">a</code>',
    'Dear {{name}}: it is {{a: 1}}, and { b: 2 }',
    'const a = { b: 1 }; function c() { return { d: a } }',
    `It's a form for "Ada" = 7, selected for action: value === "open"`,
    '<p>Tea</p></body></html>',
    'onhand = 5, https://tea.example/online=1',
    'ordered > 0 && onhand == 0',
    // The engine adds this to a red word that somebody pastes.
    '<b style="caret-color: rgb(0, 0, 0); color: red; font-family: -webkit-standard; display: inline !important; float: none;">9</b>',
    '<script type="application/ld+json">{ "@type": "Order" }</script>',
    'Reply to "Ada" @ada: see "a" :b',
    String.raw`Ada; position: nurse; see C:\notes; 2\" pipe; name=="Tea"`,
    `<img src='https://tea.example/tea.png' alt="Tea"> <img src="data:image/png;base64,aaa="> src = "tea.png"`,
    JSON.stringify(['data-science', 'data-entry', `"format" = "pdf"`]),
    JSON.stringify({ html: `<img src="https://tea.example/tea.png"> <img src='tea.png' alt="Tea">` }),
  ]
  expect(inert(harmless)).toEqual(harmless)
})

test('a mail with a form in it shows no more than it did, and code and titles are found by how they begin', () => {
  const mail = '<form action="https://tea.example"><label>Rate <b>us</b></label><input name="stars"></form>'
  const page = new DOMParser().parseFromString(inert(mail), 'text/html')
  expect(page.body.textContent).toBe('Rate us')
  expect(inert(mail)).toContain('<form')
  expect(inert('JavaScript: The Best Parts')).toMatch(/^JavaScript/)
})

test('a page that reads its rows again, as at each news, is told the same at once', () => {
  const rows = [{ note: '<p class="mail">Dear Ada</p>' }, { note: 'Tea="5"' }]
  const told = inert(rows)
  const parsed = vi.spyOn(Element.prototype, 'innerHTML', 'set')
  onTestFinished(() => parsed.mockRestore())
  expect([inert(rows), parsed.mock.calls]).toEqual([told, []])
})
