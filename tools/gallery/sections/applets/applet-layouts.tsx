import { type AppletLayout, LAYOUT_KINDS, type LayoutOptions } from '@quendal/applets/contract'
import { AppletFrame } from '@quendal/applets/kit/frame/applet-frame'
import { LayoutView } from '@quendal/applets/kit/layouts/layout-view'
import { useState } from 'react'
import { FRAME_OPTIONS } from '../../../../renderer/built/applet-view/frame-options'
import { Example } from '../../example'
import { orderDesk } from './order-desk'

export const title = 'Applets without code'

const OPTIONS: Partial<Record<string, LayoutOptions>> = {
  form: { accent: 'info', messageBox: true },
  form_to_chat: { title: 'Write to a customer', accent: 'success' },
  chat: { intro: 'It knows your orders.', suggestions: ['What leaves today?', 'Who waits for tea?'] },
  centered_input: { title: 'What shall we write?', intro: 'One sentence is enough.', showInputs: false },
  chat_with_history: { title: 'Handbook', accent: 'warning', suggestions: ['How do we pack honey?'] },
  widget: { title: 'Quick note', compact: true },
}

const WITHOUT_INPUTS = ['chat', 'centered_input', 'chat_with_history']

function Layout({ layout }: { layout: AppletLayout }) {
  const [host] = useState(() => orderDesk({ asksNothing: WITHOUT_INPUTS.includes(layout.kind) }))
  return (
    <div className="h-120 w-full min-w-0 overflow-y-auto rounded-group border">
      <AppletFrame host={host.channel} renderRun={FRAME_OPTIONS.renderRun}>
        <LayoutView layout={layout} />
      </AppletFrame>
    </div>
  )
}

const GATE: LayoutOptions = { gate: { message: 'What you write here is read by an agent.', continueLabel: 'I see' } }

export default function AppletLayouts() {
  return (
    <>
      {LAYOUT_KINDS.map((kind) => (
        <Example key={kind} title={kind}>
          <Layout layout={{ kind, job: 'note', options: OPTIONS[kind] }} />
        </Example>
      ))}
      <Example title="Behind a message">
        <Layout layout={{ kind: 'form', job: 'note', options: GATE }} />
      </Example>
      <Example title="Of a later version, and with a job that is gone">
        <Layout layout={{ kind: 'wizard' as 'form', job: 'note' }} />
        <Layout layout={{ kind: 'form', job: 'gone' }} />
      </Example>
    </>
  )
}
