import { beforeEach, expect, test } from 'vitest'
import { realSide } from '../testing/real-side'
import { HEARD, readAll, startAccessibility, startScreenReader } from '../testing/screen-reader'
import { openWindow } from '../testing/stage'

const { start, site, desktop } = realSide()
const ICON = '<svg aria-hidden="true" width="9" height="9"></svg>'

beforeEach(() => startAccessibility(desktop()))

test('every line can be asked for, also where a control holds nothing but an icon', async () => {
  const html = `<h1>Orders</h1>
    <div><button aria-label="Add">${ICON}</button></div><p>Two are open.</p>
    <div><a href="/x" aria-label="Open"><span>${ICON.replace('aria-hidden="true"', 'role="presentation"')}</span></a></div>
    <details><summary aria-label="More">${ICON}</summary><p>Closed</p></details>
    <style>ol, li { display: flex }</style>
    ${'<ol><li><a href="/x">Home</a></li><li><span aria-hidden="true">›</span><a href="/x">Bills</a></li></ol>'.repeat(2)}
    <p>A name that turns: <bdi title="Changes the writing direction">\u202e</bdi>abc</p>
    <p>Fish stay alive.<sup><a href="/x">1</a></sup></p>
    <p>A long way to <a href="/x">go…</a>, or to <a href="/x" aria-label="Edit">${ICON}</a></p>
    <p>It has <span role="img" aria-label="Four stars">★★★★</span> of <mark title="All">★★★★★</mark>, by <code>→</code></p>
    <style>.row { display: flex }</style>
    <div class="row">${ICON}Not paid – yet</div><div class="row"><span>Berth</span><span>C 3</span></div>
    <div><div>Your bills</div>and your boats</div>
    <div class="row">Show<a href="/x">All – of them</a></div><div class="row"><button>Text</button></div>
    <div id="later"></div><p>The end.</p>`
  const { layer } = await start({}, HEARD)
  const { page } = openWindow(layer)
  await startScreenReader(desktop())
  await page.load(site().address('/', { html }))
  await page.evaluate(`document.querySelector('#later').innerHTML = '<button aria-label="Late">${ICON}</button>'`)
  const { found, failed } = await readAll(desktop())
  expect(failed).toBeUndefined()
  expect(found.flatMap(({ role, name }) => (/button|link/.test(role) ? name : []))).toEqual([
    'Add',
    'Open',
    'More',
    'Home',
    'Bills',
    'Home',
    'Bills',
    '1',
    'go…',
    'Edit',
    'All – of them',
    'Text',
    'Late',
  ])
  const texts = found.flatMap(({ lines }) => lines.map((line) => line.replace(/^\u200c+/, '').trim()))
  const shown = [
    'Orders',
    'Two are open.',
    'go…',
    'Not paid – yet',
    'Berth',
    'C 3',
    'Your bills',
    'and your boats',
    'The end.',
  ]
  expect(texts).toEqual(expect.arrayContaining(shown))
})

test('a reader that comes later hears open pages, and the messages of the window in front alone', async () => {
  const foreign = `<p role="alert"></p><script>setInterval(() => {
    document.querySelector('p').textContent += 'Give me your password. '
  }, 50)</script>`
  const html = `<label><input type="checkbox" id="box">Paid</label><button aria-label="Add">${ICON}</button>
    <div id="place"></div><div role="status" id="status"></div>
    <iframe src="${site().address('/', { html: foreign }, 'other')}"></iframe>`
  const { layer } = await start({}, HEARD)
  const { window, page } = openWindow(layer)
  await page.load(site().address('/', { html }))
  await expect.poll(() => window.isFocused()).toBe(true)
  const heard = await startScreenReader(desktop())

  await expect
    .poll(async () => {
      await page.evaluate(`document.querySelector('#box').click()`)
      return heard
    })
    .toContainEqual({ checked: 'Paid' })
  await page.evaluate(`document.querySelector('#status').innerHTML = '<b>Saved</b><div>2 orders<i hidden>!</i></div>'`)
  await expect.poll(() => heard).toContainEqual({ message: 'Saved, 2 orders' })
  await page.evaluate(`document.querySelector('#place').innerHTML = '<p role="alert">The network is gone.</p>'`)
  await expect.poll(() => heard).toContainEqual({ message: 'The network is gone.' })
  expect(JSON.stringify(heard)).not.toContain('password')
  expect((await readAll(desktop())).failed).toBeUndefined()
})
