import {
  type FramePageHost,
  HtmlDocumentFrame,
} from '@quendal/rich-content/html/sandbox/html-frame/html-document-frame'
import { expect, onTestFinished, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { injectPageBridge } from '../bridge/inject-page-bridge'
import { PREFIX } from '../bridge/messages'

/** What the page hands on of the answer to its question for a row. */
async function toldBy(answer: Readonly<Record<string, unknown>>, markup = ''): Promise<string> {
  const { promise, resolve } = Promise.withResolvers<string>()
  const host: FramePageHost = {
    prepare: (html) => injectPageBridge(html, 'page', 'scripts'),
    connect(frame) {
      function hear({ data, source }: MessageEvent): void {
        if (source !== frame.contentWindow) return
        if (typeof data.told === 'string') resolve(data.told)
        if (data.type !== `${PREFIX}hello`) return
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = ({ data: { id } }) => id && port1.postMessage({ type: `${PREFIX}answer`, id, ...answer })
        frame.contentWindow?.postMessage({ type: `${PREFIX}port`, nonce: 'page' }, '*', [port2])
      }
      addEventListener('message', hear)
      onTestFinished(() => removeEventListener('message', hear))
      return () => {}
    },
  }
  const script = `orvek.row('orders', '1')
    .then(({ name }) => name, ({ message }) => message)
    .then((told) => parent.postMessage({ told }, '*'))`
  await render(<HtmlDocumentFrame html={`${markup}<script>${script}</script>`} pageHost={host} />)
  return promise
}

const PICTURE = '<img src=no onerror=pay()>'

test.for([
  ['a row', { ok: true, data: { name: PICTURE } }],
  ['a refusal that names what it was asked for', { ok: false, error: { code: 'not_found', message: PICTURE } }],
] as const)('nothing acts in what a page is told of %s', async ([, answer]) => {
  const told = await toldBy(answer)
  expect(told).toContain('<img src=no')
  expect(Object.assign(document.createElement('p'), { innerHTML: told }).querySelector('[onerror]')).toBeNull()
})

test.for([
  ['finds the places for names in the draft of a mail', '<script>"".replace("<first-name>", "Ada")</script>', true],
  ['is given no elements of its own by a row', '<script>customElements.define("a-b", class {})</script>', false],
  ['nor any that it loads', '<script type="module" src="data:text/javascript,"></script>', false],
] as const)('a page %s', async ([, markup, isFound]) => {
  const told = await toldBy({ ok: true, data: { name: 'Dear <first-name>' } }, markup)
  expect(told.includes('<first-name>')).toBe(isFound)
})
