import { bindPageViewer } from '@quendal/backend/page-bindings'
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { registerContentHost } from '../../../../renderer/built/content-host/register'
import { Answer, NAMES, PAGE } from './whole-answers'

const LOADING = '[aria-busy=true], [data-block-loading], [data-kind-loading], [data-markdown-loading]'

bindPageViewer({ userId: () => PAGE.userId, hasSession: () => true })

test.for(NAMES)('%s: all of it is drawn in the end, and nothing is missing', async (name) => {
  const heard = heardConsole()
  registerContentHost(PAGE)
  const { container } = await render(<Answer name={name} />)
  await expect.poll(() => container.querySelector('[data-reply]')).not.toBeNull()
  await expect.poll(() => container.querySelector(LOADING), { timeout: 120_000 }).toBeNull()
  expect(container.querySelector('[data-block-family-unregistered], [data-kind-stand-in]')).toBeNull()
  expect(heard.warn.filter((line) => String(line).includes('The host registered no'))).toEqual([])
})
