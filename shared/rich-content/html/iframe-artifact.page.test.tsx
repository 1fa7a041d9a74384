import { settings } from '@quendal/settings'
import { beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { freshHost } from '../testing/fresh-host'
import IframeArtifact from './iframe-artifact'
import { PUBLISHED_PAGE_SANDBOX } from './page-sandbox'

beforeEach(() => void freshHost())

test.for([
  ['a page of the platform that the reader wants to see', '/p/menu', `${settings.web}/p/menu`, PUBLISHED_PAGE_SANDBOX],
  ['HTML', '<p>Soup</p>', /^blob:/, 'allow-scripts allow-forms'],
] as const)('a web view frames %s', async ([, data, src, sandbox]) => {
  const { container } = await render(<IframeArtifact data={data} metadata={{ title: 'Menu' }} />)
  const frame = () => container.querySelector('iframe')
  if (typeof src === 'string') {
    const show = page.getByRole('button', { name: 'Show page' })
    await expect.element(show).not.toHaveAttribute('aria-disabled')
    expect(frame()).toBeNull()
    await show.click()
  }
  await expect.poll(() => frame()?.src).toEqual(typeof src === 'string' ? src : expect.stringMatching(src))
  expect([frame()?.getAttribute('sandbox'), frame()?.getAttribute('aria-label')]).toEqual([sandbox, 'Menu'])
  expect([frame()?.offsetHeight, frame()?.offsetWidth]).toEqual([400, container.clientWidth])
})
