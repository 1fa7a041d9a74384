/*
 * Renders trees through the artifact stage and checks folding, wrapping and the limit on drawn
 * lines. The stage gets a canvas type and raw text, so the path from there to the rows is covered
 * too. Layout is measured in real pixels, which needs a browser.
 */
import { ArtifactStageView } from '@quendal/rich-content/artifacts/stage'
import { CanvasPresentationProvider } from '@quendal/rich-content/canvas'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

beforeEach(freshHost)

/**
 * "app" has one item below it, and that item's remark of 300 characters is much too long for a
 * canvas 400 pixels wide.
 */
const TREE = `src
├── app
│   └── main.ts ${'starts all that there is '.repeat(12)}
└── notes.md`

test('a branch folds by pointer and by key, and stays folded while more arrives', async () => {
  const { rerender } = await render(<ArtifactStageView canvasType="tree" raw={TREE} />)
  // The connector before the label is hidden from the accessible name, so the name begins with
  // "app".
  const app = page.getByRole('button', { name: /^app/ })
  await app.click()
  // Two blanks: one is put behind the label, the other begins the count " 1 item ".
  await expect.poll(() => app.element().textContent).toContain('app  1 item ')
  expect(page.getByText('main.ts').query()).toBeNull()

  // Text is added only at the end, so the folded line keeps its number and its fold.
  await rerender(<ArtifactStageView canvasType="tree" raw={`${TREE}\n└── more.md`} />)
  await expect.element(page.getByText('more.md')).toBeVisible()
  await expect.element(app).toHaveAttribute('aria-expanded', 'false')
  ;(app.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText(/main\.ts/)).toBeVisible()

  await app.click()
  // The first word differs, so this is another tree and the fold made just before is dropped.
  await rerender(<ArtifactStageView canvasType="tree" raw={TREE.replace('src', 'lib')} />)
  await expect.element(app).toHaveAttribute('aria-expanded', 'true')
})

test('an upright canvas wraps its lines, with rails beside them', async () => {
  const upright = { isFullscreen: false, isNarrow: true, width: 400, height: 800 }
  const { container } = await render(
    <div style={{ width: 400 }}>
      <CanvasPresentationProvider value={upright}>
        <ArtifactStageView canvasType="tree" mode="canvas" raw={TREE} />
      </CanvasPresentationProvider>
    </div>,
  )
  await expect.poll(() => container.querySelector('[data-tree-wrap=wrap]')).not.toBeNull()
  const body = container.querySelector('[data-tree-wrap]')
  const wrapped = page.getByText(/main\.ts/).element().parentElement
  expect(wrapped?.offsetHeight).toBeGreaterThan(60)
  // Equal widths mean that nothing sticks out sideways, wrapped rails included.
  expect(body?.scrollWidth).toBe(body?.clientWidth)
  await page.getByRole('button', { name: 'Wrap lines' }).click()
  await expect.poll(() => body?.getAttribute('data-tree-wrap')).toBe('scroll')
  expect(body?.scrollWidth).toBeGreaterThan(400)
})

test('of a tree of thousands of lines only those near the view are drawn', async () => {
  const lines = Array.from({ length: 4000 }, (_, index) => `├── file-${index}`)
  const { container } = await render(<ArtifactStageView canvasType="tree" raw={`src\n${lines.join('\n')}`} />)
  // Without `exact` the text would also match file-30 and others that begin alike.
  await expect.element(page.getByText('file-3', { exact: true })).toBeVisible()
  // Each drawn line that isn't blank has one `bdi`, so counting them counts the rows.
  await expect.poll(() => container.querySelectorAll('bdi').length).toBeLessThan(1000)
})
