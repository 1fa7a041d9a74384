/*
 * Lays out two button families: the control button with its variants, sizes, toggles and
 * placements, and the basic button, which is imported under another name because both are called
 * `Button`. Many specimens are mapped from lists of prop values, where one string serves as key,
 * prop and label. The groups share no state; only the toggles keep any.
 */
import { Button as BasicButton } from '@quendal/design-system/button'
import {
  Button,
  COLLAPSE_WHEN_NARROW,
  CONTROLS_CONTAINER_CLASS,
  ControlRow,
  SplitButton,
} from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import { ReloadPageButton } from '@quendal/design-system/reload'
import {
  ChevronDownGlyph,
  ChevronRightGlyph,
  CopyGlyph,
  PencilGlyph,
  PlayGlyph,
  RefreshCwGlyph,
  Trash2Glyph,
  XGlyph,
} from '@quendal/icons/glyphs'
import { ArrowLeftIcon15, PlusIcon15 } from '@quendal/icons/icons-15'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME, work } from '../../samples'

export const title = 'Buttons'

/**
 * Drawn twice, once live and once switched off, so an entry added here appears in both groups. The
 * class `capitalize` changes the look alone; the text itself stays in lower case.
 */
const VARIANTS = ['primary', 'outline', 'quiet', 'link', 'success', 'danger']
/**
 * A tone goes to one button as `tone` and to a second as `glyphTone`, so it must be valid for
 * both.
 */
const TONES = ['primary', 'success', 'warning', 'info', 'destructive']
/**
 * These belong to the basic button. Some names also occur in `VARIANTS`, but the lists cannot be
 * swapped: `ghost` and `subtle` stand only here, `quiet` and `primary` only there.
 */
const BASIC_VARIANTS = ['default', 'destructive', 'success', 'outline', 'secondary', 'ghost', 'link', 'subtle']
const BASIC_SIZES = [
  'inline',
  'xs',
  'compact',
  'pill-sm',
  'sm',
  'default',
  'pill',
  'lg',
  'tall',
  'xl',
  '2xl',
  '3xl',
  'kiosk',
]
/**
 * Kept apart from `BASIC_SIZES` because these specimens hold a glyph instead of text, and take the
 * size as `aria-label` to have a name at all.
 */
const ICON_SIZES = ['icon-xs', 'icon-sm', 'icon-md', 'roundIcon', 'icon', 'icon-lg']

function Toggle({ alone, children }: { alone?: boolean; children: string }) {
  // Starts pressed, so the pressed look shows before anyone touches it.
  const [pressed, setPressed] = useState(true)
  return (
    <Button variant="quiet" pressed={pressed} toggleAlone={alone} onClick={() => setPressed(!pressed)}>
      {children}
    </Button>
  )
}

/**
 * A `Button` with only a glyph carries an `aria-label`, as it has no text to name it. The label of
 * the Drafts button says 99+ for a badge of 120 and is written by hand, so change the two
 * together. `Button` takes a glyph as a drawn element, `IconButton` takes the component itself:
 * `<CopyGlyph />` against `CopyGlyph`.
 */
function ControlButtons() {
  // The failing button waits for `work` and then rejects, so the wait can be seen before the
  // failure. In the switched-off group the variants get a reason in place of the `disabled` flag.
  // The last specimen there is an anchor given through `asChild`; HTML has no disabled state for
  // anchors, so that case depends wholly on the button component.
  return (
    <>
      <Example title="Control button" note="Each press works for a moment.">
        {VARIANTS.map((variant) => (
          <Button key={variant} variant={variant} className="capitalize" onClick={work}>
            {variant}
          </Button>
        ))}
        <Button onClick={() => work().then(() => Promise.reject(new Error('The project is locked.')))}>Fails</Button>
      </Example>
      <Example title="Switched off">
        {VARIANTS.map((variant) => (
          <Button key={variant} variant={variant} className="capitalize" disabledReason="Only the owner may do this.">
            {variant}
          </Button>
        ))}
        <Button asChild disabled>
          <a href="#top">Open the plan</a>
        </Button>
      </Example>
      <Example title="Sizes and widths">
        {['xs', 'chip', 'sm', 'default', 'lg'].map((size) => (
          <Button key={size} size={size} icon={<PlusIcon15 />} onClick={work}>
            {size}
          </Button>
        ))}
        <Button hero variant="primary" onClick={work}>
          Hero
        </Button>
        <Button capsule>Capsule</Button>
        <Button maxWidth="md">{LONG_NAME}</Button>
        <Button size="block">Block</Button>
      </Example>
      <Example title="Glyphs, badges and toggles">
        <Button iconEnd={<ChevronDownGlyph />}>Sort</Button>
        <Button icon={<CopyGlyph />} meta="Ctrl+C">
          Copy
        </Button>
        <Button badge={3}>Filters</Button>
        <Button icon={<PencilGlyph />} badge={120} aria-label="Drafts, 99+" />
        <Button variant="quiet" icon={<RefreshCwGlyph />} badge aria-label="Updates waiting" />
        <IconButton icon={CopyGlyph} tooltip="Copy" onClick={work} />
        <IconButton icon={RefreshCwGlyph} tooltip="Refreshing" variant="outline" spinning />
        <Toggle>Bold</Toggle>
        <Toggle alone>Follow</Toggle>
        <SplitButton aria-label="Run">
          <Button variant="primary" icon={<PlayGlyph />} onClick={work}>
            Run
          </Button>
          <Button variant="primary" icon={<ChevronDownGlyph />} aria-label="More ways to run" />
        </SplitButton>
        <SplitButton aria-label="Save">
          <Button>Save</Button>
          <Button icon={<ChevronDownGlyph />} aria-label="More ways to save" />
        </SplitButton>
      </Example>
      <Example title="Tones">
        {TONES.map((tone) => (
          <ControlRow key={tone} nowrap>
            <Button variant="quiet" tone={tone} lit className="shrink capitalize">
              {tone}
            </Button>
            <Button variant="quiet" glyphTone={tone} icon={<PlayGlyph />} aria-label={`Glyph in ${tone}`} />
          </ControlRow>
        ))}
      </Example>
    </>
  )
}

/**
 * Shows the control button fitted into its surroundings by `placement`. The wrapper around the bin
 * carries `group`, the class through which Tailwind lets a child answer to the hover or focus of
 * its parent, so keep it when changing that row.
 */
function Placements() {
  // JSX drops white space at line breaks, so the `{' '}` pieces keep the inline button from
  // touching the words around it. In the folding row `overflow-auto` is what lets `resize-x` work,
  // because CSS ignores `resize` while overflow is visible. The two buttons there ask for folding
  // in different ways, one by spread props and one by `collapse`.
  return (
    <>
      <Example title="Placements">
        <Button variant="quiet" placement="crumb">
          Projects
        </Button>
        <Button variant="quiet" placement="toolbar" icon={<PencilGlyph />}>
          Toolbar
        </Button>
        <Button variant="quiet" placement="strip">
          Strip
        </Button>
        <Button variant="quiet" placement="column-head" iconEnd={<ChevronDownGlyph />}>
          Column
        </Button>
        <Button variant="quiet" placement="table-cell">
          Cell
        </Button>
        <Button variant="quiet" placement="cell-glyph" icon={<CopyGlyph />} aria-label="Copy the cell" />
        <Button variant="quiet" placement="sheet-back" icon={<ArrowLeftIcon15 />} aria-label="Back" />
        <Button variant="quiet" placement="sheet-close" icon={<XGlyph />} aria-label="Close" />
        <Button placement="media" aria-label="Open the picture">
          <span className="block h-10 w-16 rounded-[inherit] bg-linear-to-br from-primary to-brand-secondary" />
        </Button>
        <p>
          A sentence with{' '}
          <Button variant="link" placement="inline" underlined>
            a button
          </Button>{' '}
          in it.
        </p>
      </Example>
      <Example
        title="Rows"
        note="The bin shows when its row is hovered or holds the keyboard."
        className="max-w-72 flex-col flex-nowrap items-stretch gap-0"
      >
        <Button
          variant="quiet"
          placement="row"
          data-row-size="sheet"
          icon={<PencilGlyph />}
          iconEnd={<ChevronRightGlyph />}
        >
          Rename
        </Button>
        <Button variant="quiet" placement="row" icon={<CopyGlyph />} meta="Ctrl+D">
          Duplicate
        </Button>
        <Button variant="quiet" placement="row" data-row-size="menu" data-row-tone="link" icon={<PlusIcon15 />}>
          New view
        </Button>
        <div className="group flex items-center justify-between px-2.5 py-1">
          Quarterly plan
          <Button
            variant="quiet"
            placement="reveal-glyph"
            removes
            icon={<Trash2Glyph />}
            aria-label="Remove the plan"
          />
        </div>
      </Example>
      <Example title="Folding" note="Drag the corner: in a narrow container the labels fold away.">
        <ControlRow className={`${CONTROLS_CONTAINER_CLASS} w-full resize-x overflow-auto rounded-group border p-2`}>
          <Button icon={<PencilGlyph />} {...COLLAPSE_WHEN_NARROW}>
            Edit
          </Button>
          <Button icon={<CopyGlyph />} collapse="container-card">
            Duplicate
          </Button>
        </ControlRow>
      </Example>
    </>
  )
}

/**
 * The text sizes and the icon sizes are separate child arrays, so a React key has to be unique
 * only within its own list. The long name is drawn without a size, which tries it on the
 * component's default.
 */
function BasicButtons() {
  return (
    <>
      <Example title="Basic button">
        {BASIC_VARIANTS.map((variant) => (
          <BasicButton key={variant} variant={variant} className="capitalize" onClick={work}>
            {variant}
          </BasicButton>
        ))}
        <BasicButton disabled>Off</BasicButton>
        <ReloadPageButton />
      </Example>
      <Example title="Its sizes">
        {BASIC_SIZES.map((size) => (
          <BasicButton key={size} variant="secondary" size={size}>
            {size}
          </BasicButton>
        ))}
        {ICON_SIZES.map((size) => (
          <BasicButton key={size} variant="outline" size={size} aria-label={size} onClick={work}>
            <PencilGlyph />
          </BasicButton>
        ))}
        <BasicButton variant="outline">{LONG_NAME}</BasicButton>
      </Example>
    </>
  )
}

export default function Buttons() {
  // The bulk specimen takes a function instead of children, because each button shows its own
  // number.
  return (
    <>
      <ControlButtons />
      <Placements />
      <BasicButtons />
      <FiveHundred draw={(number) => <Button onClick={work}>{number}</Button>} />
    </>
  )
}
