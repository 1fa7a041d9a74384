import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import type { AppletLayout, LayoutKind } from '../../contract'
import { StandIn } from '../embeds/stand-in'
import { ChatLayout } from './chat-layout'
import { FormLayout } from './form-layout'
import type { LayoutProps, LayoutSlots } from './slots'

const LAYOUTS: Readonly<Record<LayoutKind, (props: LayoutProps) => ReactNode>> = {
  form: (props) => <FormLayout {...props} />,
  form_to_chat: (props) => <FormLayout {...props} options={{ ...props.options, followUp: true }} />,
  widget: (props) => <FormLayout {...props} framed />,
  chat: (props) => <ChatLayout {...props} />,
  centered_input: (props) => <ChatLayout {...props} variant="centered" />,
  chat_with_history: (props) => <ChatLayout {...props} variant="history" />,
}

interface LayoutViewProps {
  readonly layout: AppletLayout
  readonly slots?: LayoutSlots
}

/** An applet without code: one of the ready layouts, over its job. */
export function LayoutView({ layout, slots }: LayoutViewProps) {
  const draw = ownValue(LAYOUTS, layout.kind)
  if (draw) return draw({ job: layout.job, options: layout.options, slots })
  return (
    <StandIn what="layout">
      <span className="flex items-center gap-2">
        <TriangleAlertGlyph aria-hidden className="size-4 shrink-0" />
        This version cannot show the layout "{layout.kind}"
      </span>
    </StandIn>
  )
}
