/*
 * Shows the tap buttons in their variants, tones, named forms and groups, under a switch that
 * turns on a guard for their layout rules. `States` draws one row of button states for a given
 * variant, and `Samples` repeats it for each look before adding the other examples. The switch
 * sets the guard first and then changes a key, which mounts all samples again so that they meet
 * the new setting.
 */
import { Switch } from '@quendal/design-system/control-switch'
import {
  DownloadGlyph,
  ExternalLinkGlyph,
  MessageSquareGlyph,
  PencilGlyph,
  StarGlyph,
  Trash2Glyph,
} from '@quendal/icons/glyphs'
import {
  enableTapTargetGuard,
  TapTargetBackButton,
  TapTargetButtonForGroup,
  TapTargetButtonGroup,
  TapTargetButtonSolid,
  TapTargetButtonTransparent,
  TapTargetCloseButton,
  TapTargetCopyButton,
  TapTargetDoneButton,
  TapTargetFullscreenButton,
  TapTargetLabeled,
  TapTargetLoadingButton,
  TapTargetMoreButton,
  TapTargetNextButton,
  TapTargetSearchGroup,
  TapTargetSendButton,
  TapTargetToolButton,
  TapWrap,
} from '@quendal/tap-target'
import { Fragment, useState } from 'react'
import { Example } from '../../example'

export const title = 'Tap targets'

/**
 * The shorthand makes each component's name its key, and that key serves as the React key below.
 * All are drawn with `variant` alone, so a button that needs more props to make sense does not
 * belong here.
 */
const NAMED = {
  TapTargetCloseButton,
  TapTargetToolButton,
  TapTargetBackButton,
  TapTargetNextButton,
  TapTargetFullscreenButton,
  TapTargetLoadingButton,
  TapTargetMoreButton,
  TapTargetSendButton,
  TapTargetDoneButton,
}

/**
 * Returns a promise that settles after 0.7 seconds, so the button that calls it has something to
 * wait for.
 */
const work = () => new Promise((resolve) => setTimeout(resolve, 700))
/**
 * The rejected promise is made inside `then`, after the wait. Made up front, it would reject with
 * no handler attached and be reported as unhandled during those 0.7 seconds.
 */
const fail = () => work().then(() => Promise.reject(new Error('The file is locked.')))

/** Tap buttons space themselves. */
const ROW = 'gap-0'

/**
 * Every row has the same buttons, so looks can be compared state by state: `Edit` succeeds,
 * `Delete` fails, `Saving` stays busy, and `Download` gives a reason for being disabled. The badge
 * of 150 goes with a label that says `99+`, while 7 is passed as it is.
 */
function States({ variant }: { variant: string }) {
  // Belongs to one row, so a star pressed in one look leaves the others alone. It begins `true` to
  // show the pressed state at once.
  const [starred, setStarred] = useState(true)
  return (
    <>
      <TapWrap variant={variant} ariaLabel="Edit" icon={<PencilGlyph />} onClick={work} />
      <TapWrap variant={variant} ariaLabel="Delete" icon={<Trash2Glyph />} tone="destructive" onClick={fail} />
      <TapWrap
        variant={variant}
        ariaLabel="Star"
        icon={<StarGlyph />}
        pressed={starred}
        onClick={() => setStarred(!starred)}
      />
      <TapWrap variant={variant} ariaLabel="Saving" loading />
      <TapWrap
        variant={variant}
        ariaLabel="Download"
        icon={<DownloadGlyph />}
        disabledReason="Nothing to download yet"
      />
      <TapWrap variant={variant} ariaLabel="New comments" icon={<MessageSquareGlyph />} badge="dot" />
      <TapWrap variant={variant} ariaLabel="7 comments" icon={<MessageSquareGlyph />} badge={7} />
      <TapWrap variant={variant} ariaLabel="99+ comments" icon={<MessageSquareGlyph />} badge={150} badgeRoom />
      <TapWrap variant={variant} ariaLabel="Open the site" icon={<ExternalLinkGlyph />} href="https://example.com" />
      <TapTargetCopyButton variant={variant} value="Copied from the gallery" />
      <TapWrap variant={variant} label="Export" icon={<DownloadGlyph />} chevron />
      <TapWrap variant={variant} label="Comment" icon={<MessageSquareGlyph />} mobileIconOnly />
    </>
  )
}

/**
 * Glass stands apart from the other looks because it needs a coloured plane behind it. The others
 * take both title and variant from one word: `Outline` is the title and `outline` the variant. The
 * last example breaks rules knowingly, and each such block carries `data-on-purpose`, so keep that
 * attribute when editing them.
 */
function Samples() {
  return (
    <>
      <Example title="Glass" note="It only floats over content. Edit ends well, Delete fails.">
        <div
          data-orvek-glass-plane=""
          className="flex flex-wrap rounded-group bg-linear-to-r from-primary/25 via-system-purple/15 to-system-orange/20 p-2"
        >
          <States variant="glass" />
        </div>
      </Example>
      {['Transparent', 'Outline', 'Solid'].map((look) => (
        <Example key={look} title={look} className={ROW}>
          <States variant={look.toLowerCase()} />
        </Example>
      ))}
      <Example title="Solid tones" className={ROW}>
        {['primary', 'destructive', 'success', 'warning', 'neutral'].map((tone) => (
          <TapTargetButtonSolid key={tone} tone={tone} label={tone} />
        ))}
      </Example>
      <Example title="Named buttons" className={ROW}>
        {Object.entries(NAMED).map(([name, Named]) => (
          <Named key={name} variant="transparent" />
        ))}
        <TapTargetLabeled label="quarterly-report.pdf">
          <TapTargetButtonTransparent
            ariaLabel="Download the report"
            tooltip={false}
            icon={<DownloadGlyph />}
            shortcut="mod+d"
          />
        </TapTargetLabeled>
      </Example>
      <Example title="Groups" note="Ctrl+K opens the search." className={ROW}>
        <TapTargetButtonGroup surface="solid">
          <TapTargetBackButton variant="group" />
          <TapTargetNextButton variant="group" />
          <TapTargetButtonForGroup label="Today" />
        </TapTargetButtonGroup>
        <TapTargetSearchGroup surface="solid" shortcut="mod+k">
          <TapTargetToolButton variant="group" />
          <TapTargetMoreButton variant="group" />
        </TapTargetSearchGroup>
      </Example>
      <Example
        title="Breaking a rule on purpose"
        note="A gap between two, a class that is no colour, and glass on a solid surface."
        className={ROW}
      >
        <div data-on-purpose="" className="flex gap-2">
          <TapTargetBackButton variant="outline" />
          <TapTargetNextButton variant="outline" className="p-px" />
        </div>
        <div data-on-purpose="">
          <TapTargetDoneButton variant="glass" />
        </div>
      </Example>
    </>
  )
}

/**
 * The ring's colour is set on every `.orvek-tap-target`, but its width only on elements with one
 * of the three guard attributes, so these classes draw no ring around an unmarked button.
 */
export default function TapTargets() {
  const [guarded, setGuarded] = useState(false)
  // Order matters: `setGuarded` changes the fragment's key from `false` to `true`, and the buttons
  // mounted by that render must find the guard already switched. Mounting anew also resets the
  // state inside the samples, so a star that was turned off is on again after the switch.
  function guard(on: boolean) {
    enableTapTargetGuard(on)
    setGuarded(on)
  }
  return (
    <div className="flex flex-col gap-[inherit] [&_:is([data-orvek-tap-violation],[data-orvek-tap-warning],[data-orvek-pill-inset-warning])]:ring-2 [&_.orvek-tap-target]:ring-destructive">
      <Example title="The guard" note="It outlines what breaks a rule, and says why in the console.">
        <Switch aria-label="Guard" checked={guarded} onCheckedChange={guard} />
      </Example>
      {/* The guard checks a button when that is mounted. */}
      <Fragment key={String(guarded)}>
        <Samples />
      </Fragment>
    </div>
  )
}
