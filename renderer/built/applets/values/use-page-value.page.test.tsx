/*
 * Draws one part that chooses a file and four that read the same name as different kinds, all in
 * one frame over a pretend host. A click then has to reach every reader, converted where a
 * conversion exists and as nothing where none does.
 */
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { usePageValue } from './use-page-value'

function Chooser() {
  const [, choose] = usePageValue('file', 'file')
  return (
    <button type="button" onClick={() => choose({ file_id: 'f1', label: 'Plan' })}>
      Choose
    </button>
  )
}

function Reader({ kind }: { kind?: string }) {
  const [value] = usePageValue('file', kind)
  // A value of nothing prints as the word undefined, so the page can be searched for it.
  return <output>{`${kind}: ${JSON.stringify(value)}`}</output>
}

test('what one part chooses, others read as the kind that they need', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const page = await render(
    <AppletFrame host={pretendHost().channel}>
      <Chooser />
      <Reader kind="text" />
      <Reader kind="record" />
      <Reader kind="number" />
      <Reader kind="letter" />
    </AppletFrame>,
  )
  await page.getByRole('button', { name: 'Choose' }).click()
  await expect.element(page.getByText('text: "Plan"')).toBeVisible()
  await expect.element(page.getByText('record: {"token":"file","id":"f1","label":"Plan"}')).toBeVisible()
  await expect.element(page.getByText('number: undefined')).toBeVisible()
  await expect.element(page.getByText('letter: undefined')).toBeVisible()
  // The order follows from the checks: an unknown kind is reported at the first draw, while a
  // missing value is no mistake, so `number` complains only after the click.
  expect(warned.mock.calls.flat()).toEqual([
    expect.stringContaining('"letter" is not a page value kind'),
    '"file" holds a file that cannot read as number; it reads as nothing.',
  ])
  warned.mockRestore()
})
