/*
 * Gathers small controls that need little room: feedback and gated buttons, bounded numbers,
 * switches, window frames, marks, shortened texts and notices. Only the two number inputs have
 * state in the page. The other controls get fixed props, and handlers that must exist but have
 * nothing to do are empty functions, so pressing copy or dismiss changes nothing in the page.
 */
import { ActionFeedbackButton } from '@quendal/design-system/action-feedback-button'
import { CalloutBanner } from '@quendal/design-system/callout-banner'
import { ClampedNumberInput } from '@quendal/design-system/clamped-number-input'
import { Button } from '@quendal/design-system/control-button'
import { GatedActionButton } from '@quendal/design-system/gated-action-button'
import { IndicatorStrip } from '@quendal/design-system/indicator-strip'
import { LightSwitchToggle } from '@quendal/design-system/light-switch-toggle'
import { MiddleTruncate } from '@quendal/design-system/middle-truncate'
import { WindowChromeButton, WindowLight, WindowLightMark, WindowLights } from '@quendal/design-system/window-lights'
import { BellOffGlyph, CopyGlyph, LockGlyph, SettingsGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Small controls'

/**
 * `as const` keeps each pair a tuple of literal types, so `kind` reaches the window light as
 * 'minimize', 'maximize' or 'close' and not as any string. The pairs are drawn in this order in
 * every frame.
 */
const KINDS = [
  ['minimize', 'Minimize'],
  ['maximize', 'Maximize'],
  ['close', 'Close'],
] as const

/**
 * The window frames come from a list of prop objects, where the empty one is the plain look. Their
 * JSON text is both key and label, `{"inactive":true}` for the second, so two equal objects would
 * clash. In the gated buttons, a reason of a single space stands beside a real one to show the
 * case with nothing in the way.
 */
export default function SmallControls() {
  // Starts inside its bounds of 1 to 10; a starting value outside them would show a different
  // case.
  const [amount, setAmount] = useState(5)
  // A fraction, for the input marked `decimal`. That input has a lower bound of 0, no upper one,
  // and `clamp` turned off, in contrast to the one for copies.
  const [share, setShare] = useState(2.5)
  // The shortened texts sit in a box of fixed width so that long ones run out of room. They cover
  // a plain name, an end given apart from the text, an end with a suffix, and a very long name.
  // The last notice is held in its `dismissing` state by a fixed prop, so that state can be looked
  // at for as long as needed.
  return (
    <>
      <Example title="Buttons that say more">
        <ActionFeedbackButton icon={<CopyGlyph />} tooltip="Copy the link" onClick={() => {}} />
        <GatedActionButton reason="Choose somebody first">Send</GatedActionButton>
        <GatedActionButton reason=" ">Nothing in the way</GatedActionButton>
      </Example>
      <Example title="Numbers within bounds, and a large switch">
        <ClampedNumberInput aria-label="Copies" min={1} max={10} width="xs" value={amount} onChange={setAmount} />
        <ClampedNumberInput aria-label="Share" min={0} decimal clamp={false} value={share} onChange={setShare} />
        <LightSwitchToggle aria-label="Lights" />
        <LightSwitchToggle aria-label="Doors" variant="geometric" defaultValue labels={{ on: 'Open', off: 'Shut' }} />
        <LightSwitchToggle aria-label="Off" disabled width="w-32" height="h-12" />
      </Example>
      <Example title="Window frames">
        {[{}, { inactive: true }, { touch: true }].map((look) => (
          <WindowLights key={JSON.stringify(look)} aria-label={`Window ${JSON.stringify(look)}`} {...look}>
            <WindowChromeButton icon={<SettingsGlyph />} aria-label="Settings" />
            {KINDS.map(([kind, label]) => (
              <WindowLight key={kind} kind={kind} aria-label={label} />
            ))}
            <WindowLight kind="maximize" restores aria-label="Restore" />
            <WindowLightMark kind="close" />
          </WindowLights>
        ))}
      </Example>
      <Example title="Texts and marks" className="grid gap-2">
        <IndicatorStrip
          items={[
            { id: 'late', on: true, label: 'Late', icon: TriangleAlertGlyph },
            { id: 'quiet', on: true, label: 'Quiet', icon: BellOffGlyph, soft: true },
            { id: 'locked', on: false, label: 'Locked', icon: LockGlyph, tone: 'danger' },
          ]}
        />
        <div className="w-48 rounded border px-2">
          <MiddleTruncate text="Report of the second quarter.pdf" />
          <MiddleTruncate text="Report of the second quarter" end=".final.pdf" />
          <MiddleTruncate text="Second quarter" end=" of 2026" endSuffix=" (draft)" endGivesWay />
          <MiddleTruncate text={LONG_NAME} end=".pdf" endGivesWay />
        </div>
      </Example>
      <Example title="Notices in the page" className="grid gap-2">
        <CalloutBanner
          tone="warning"
          icon={TriangleAlertGlyph}
          title="The card of this organization ends in May"
          description="Without another one its apps stop on the first of June."
          actions={<Button>Change the card</Button>}
          onDismiss={() => {}}
        />
        {['neutral', 'info', 'success', 'danger'].map((tone) => (
          <CalloutBanner key={tone} tone={tone} icon={TriangleAlertGlyph} title={tone} />
        ))}
        <CalloutBanner title={LONG_NAME} onDismiss={() => {}} dismissing />
      </Example>
    </>
  )
}
