// Applets that need no code: each is a ready-made form or chat around one job.
import { DEMO_APPS } from '../apps'
import { EXPENSES, HANDBOOK_QUESTIONS } from '../jobs'
import type { DemoApplet } from './applet'

type App = keyof typeof DEMO_APPS
type Layout = NonNullable<DemoApplet['layout_config']>

function applet(app: App, job: string, kind: string, shown: Layout['options']): DemoApplet {
  const { id: slug, name } = DEMO_APPS[app]
  // The window shows the app's name and mark already.
  const options = { hideTitle: true, ...shown }
  return { slug, name, layout_config: { kind, job: 'main', options }, mandates: [{ alias: 'main', key: job }] }
}

export const appletsWithoutCode: readonly DemoApplet[] = [
  applet('handbook', 'handbook.ask', 'chat_with_history', {
    title: 'Handbook',
    intro: 'Ask how we do things here. Some answers are more than words.',
    placeholder: 'Ask the handbook',
    suggestions: HANDBOOK_QUESTIONS,
  }),
  applet('stockScanner', 'stock.count', 'form', {
    title: 'Stock Scanner',
    intro: 'Say what stands on the shelf, and what to order comes back.',
    submitLabel: 'Check the shelf',
  }),
  applet('shiftPlanner', 'shifts.plan', 'form_to_chat', {
    title: 'Shift Planner',
    intro: 'Plan a week, then change the plan by talking about it.',
    submitLabel: 'Plan the week',
    followUp: true,
  }),
  applet('expenses', 'expenses.sort', 'centered_input', {
    title: 'What did you spend?',
    intro: 'Write it as it comes. Each expense is put in its place.',
    placeholder: 'What, and how much',
    suggestions: EXPENSES,
  }),
]
