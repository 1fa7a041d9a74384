/*
 * Renders the project card in a browser page and checks its text, what a press on it opens, and
 * the status that the directive renderer gives it. Three tests hand the card a fixed proposal and
 * project through one helper, while the last goes the whole way from a decoded directive. A fresh
 * host is set up before each test, since some tests register bindings of their own.
 */
import { decodeDirective } from '@quendal/content-ir/directives'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { RenderBlockDepthContext } from '@quendal/rich-content/html/sandbox/render-blocks/limits'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { CreateProjectWithTasksRenderer } from '.'
import type { CreatedProject } from './find-created-project'
import { ProjectCard, type ProjectCardProps } from './project-card'
import { readProjectProposal } from './proposal'

beforeEach(() => {
  freshHost()
  heardConsole()
})

/**
 * The reader may return null, which is why the helper below checks this before it draws a card.
 */
const PROPOSAL = readProjectProposal({ name: 'Move', slug: 'move', tasks: [{ name: 'Pack' }, { name: 'Load' }] })
/**
 * Name, description and number of tasks differ from the proposal, so text taken from the wrong one
 * of the two fails a test. The null slug makes the card fall back to the proposed one.
 */
const PROJECT: CreatedProject = {
  id: '1',
  name: 'The move',
  slug: null,
  description: 'By April.',
  startDate: null,
  targetDate: null,
  tasks: [{ id: 't', title: 'Pack boxes', description: null, status: 'in_progress' }],
}

/**
 * Starts from a lookup still under way. The overrides are spread last, so they win over these
 * defaults.
 */
const card = (props: Partial<ProjectCardProps>) =>
  PROPOSAL && <ProjectCard item={PROPOSAL} resolved={null} status="polling" onRecheck={async () => {}} {...props} />

test('a proposal shows its tasks and opens nothing; what was made takes its place', async () => {
  const onRecheck = vi.fn(async () => {})
  const { container, rerender } = await render(card({}))
  // Text content has no gaps between elements, so name, badge, status, slug, count and numbered
  // rows run together.
  expect(container.textContent).toBe('MoveProjectCreating…/moveTasks2 itemsPack#1Load#2')
  await rerender(card({ status: 'exhausted', onRecheck }))
  await page.getByRole('button', { name: 'Check again' }).click()
  expect(onRecheck).toHaveBeenCalledTimes(1)
  await rerender(card({ status: 'resolved', resolved: PROJECT }))
  // The "/move" still comes from the proposal, as the project has no slug, while the count falls
  // from two proposed tasks to the one that was created.
  expect(container.textContent).toBe(
    'The moveProjectReadyBy April./moveTasks1 itemPack boxesIn ProgressOpen project workspace',
  )
})

test('the project and each of its tasks open by themselves', async () => {
  const [navigate, openTask] = [vi.fn(), vi.fn()]
  registerKindHost({ app: { useAppNavigate: () => navigate, useOpenTaskEditor: () => openTask } })
  const { container } = await render(card({ status: 'resolved', resolved: PROJECT }))
  // The title is the first tab stop, and Enter on a link raises a click, so the keyboard goes
  // through the same handler as the mouse.
  await userEvent.keyboard('{Tab}{Enter}')
  expect(navigate.mock.calls).toEqual([['/projects/1']])
  await page.getByRole('button', { name: /^Pack boxes/ }).click()
  expect(openTask.mock.calls).toEqual([[{ taskId: 't' }]])
  // Anywhere else, the card is the project's link.
  const { x, y } = page.getByText('By April.').element().getBoundingClientRect()
  // The title's overlay covers the description, so the topmost element at that point is the
  // title's own link.
  expect(document.elementFromPoint(x + 2, y + 2)?.textContent).toBe('The move')
  // Interactive elements may not be nested in HTML, which the overlay avoids by lying beside the
  // rows rather than around them.
  expect(container.querySelectorAll(':is(a, button) :is(a, button)')).toHaveLength(0)
})

test('a host that opens records in place is asked first', async () => {
  const open = vi.fn()
  // The script address is dropped, which leaves only the opener in place: the title becomes a
  // button, and no link is drawn.
  registerKindHost({ app: { useOpenItemPresentation: () => open, webHref: () => 'javascript:alert(1)' } })
  await render(card({ status: 'resolved', resolved: PROJECT }))
  await page.getByRole('button', { name: 'The move' }).click()
  expect(open.mock.calls).toEqual([['project', '1', { name: 'The move', about: 'By April.' }]])
  expect(page.getByRole('link').elements()).toEqual([])
})

test.for([
  ['looked for', 0, 'polling'],
  ['not looked for in a framed page, which could measure whether the person has one of that name', 1, 'idle'],
] as const)('the project of a proposal is %s', async ([, depth, status]) => {
  const directive = decodeDirective({
    __kind: 'directive_v1_action_create_project_with_tasks',
    items: [{ name: 'Move' }],
  })
  // At depth 1 the renderer hands the lookup no proposal, which gives "idle". At depth 0 no pass
  // has ended yet, so the card says "polling".
  const { container } = await render(
    <RenderBlockDepthContext value={depth}>
      {directive && <CreateProjectWithTasksRenderer directive={directive} />}
    </RenderBlockDepthContext>,
  )
  expect(container.querySelector('[data-project-status]')?.getAttribute('data-project-status')).toBe(status)
})
