import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { configureEntityRefs, type EntityRefHost } from '@quendal/records/entity-refs'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { settings } from '@quendal/settings'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ProseLink } from '../prose/links/prose-link'
import { EntityRefChip, OwnResourceChip } from './'

const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'
const hit = { token: 'table', id: ID, href: `/data/${ID}`, label: 'Table' }

beforeEach(() => {
  freshHost()
  heardConsole()
})

function configure(host: EntityRefHost): void {
  configureEntityRefs(host)
  onTestFinished(() => configureEntityRefs(undefined))
}

test('without a host the record opens on the web site', async () => {
  await render(<OwnResourceChip hit={hit}>https://www.orvek.example/data</OwnResourceChip>)
  const link = page.getByRole('link', { name: 'Table' })
  await expect.element(link).toHaveAttribute('href', `${settings.web}/data/${ID}`)
  await expect.element(link).toHaveAttribute('target', '_blank')
  expect(document.querySelectorAll('[data-entity-ref-host=unconfigured] a')).toHaveLength(1)
})

test('all words of a link to a record are seen, since whoever copies the text takes them along', async () => {
  const words = 'the orders that Ada has looked through '.repeat(5).trim()
  await render(
    <p style={{ width: 300 }}>
      See <OwnResourceChip hit={hit}>{words}</OwnResourceChip>
    </p>,
  )
  const { scrollWidth, clientWidth, offsetWidth } = page.getByRole('link', { name: words }).element() as HTMLElement
  expect([scrollWidth <= clientWidth, offsetWidth <= 300]).toEqual([true, true])
})

test('where the page can open the record, a plain press does, and a new tab is offered beside it', async () => {
  const open = vi.fn()
  registerKindHost({
    unifiedBlocks: true,
    useRecordTitle: () => ({ title: 'Orders' }),
    opensRecordInPlace: () => open,
  })
  await render(<OwnResourceChip hit={hit}>some table</OwnResourceChip>)
  await page.getByRole('link', { name: 'Orders', exact: true }).click()
  expect(open).toHaveBeenCalledExactlyOnceWith(ID, 'Orders')
  await expect.element(page.getByRole('link', { name: 'Open Orders in a new tab' })).toBeInTheDocument()

  const toasts = recordToasts()
  open.mockRejectedValue(new Error('The table is locked.'))
  await page.getByRole('link', { name: 'Orders', exact: true }).click()
  await expect.poll(() => toasts).toHaveLength(1)
})

test('an address that the host refuses leaves a plain name, until another hook of the host answers', async () => {
  configure({
    useAddress: () => ({ state: 'refused', reason: new Error('Archived.') }),
    ErrorMenu: () => <i>why</i>,
    hasPeek: () => true,
  })
  const { container } = await render(<EntityRefChip token="task" id={ID} name="Call Ada" />)
  expect(container.textContent).toBe('Call Adawhy')
  await expect.element(page.getByText('Call Ada')).toHaveAttribute('title', 'Archived.')
  await expect.element(page.getByRole('button', { name: 'Quick look at Call Ada' })).toBeInTheDocument()
  configureEntityRefs({ useAddress: () => ({ state: 'ready', href: '/tasks/1' }) })
  await expect.element(page.getByRole('link', { name: 'Call Ada', exact: true })).toBeInTheDocument()
})

test('in prose a link to a record becomes its chip, where the page knows records', async () => {
  configure({ hasPeek: () => true })
  const { container } = await render(
    <p>
      See <ProseLink href={`${settings.web}/notes/${ID}`}>the plan</ProseLink>,{' '}
      <ProseLink href="/pricing">prices</ProseLink>.
    </p>,
  )
  await expect.element(page.getByRole('button', { name: 'Quick look at the plan' })).toBeInTheDocument()
  const link = page.getByRole('link', { name: 'the plan', exact: true })
  await expect.element(link).toHaveAttribute('href', `${settings.web}/notes/${ID}`)
  expect(
    [...container.querySelectorAll<HTMLElement>('[data-own-resource]')].map(({ dataset }) => dataset.ownResource),
  ).toEqual(['note'])
})
