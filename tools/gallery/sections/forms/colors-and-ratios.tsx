/*
 * Shows searched option lists, ratio and icon selects, an anchored toolbar, and colour swatches
 * with an opacity slider. Fonts and FormatToolbar keep their own state, so each copy stands alone.
 * The default export holds the colour, opacity, ratio and icon choices and passes them down, so
 * controls that share a value move together. At the end, many compact font lists are drawn at once
 * through FiveHundred.
 */
import { AnchoredToolbar, type AnchorRect } from '@quendal/design-system/anchored-toolbar'
import { AspectRatioSelect } from '@quendal/design-system/aspect-ratio-select'
import { Button } from '@quendal/design-system/control-button'
import { IconSelect } from '@quendal/design-system/icon-select'
import { OptionCombobox, type OptionComboboxProps } from '@quendal/design-system/option-combobox'
import { ColorSwatchRow, OpacitySlider, Swatch } from '@quendal/design-system/swatch'
import { CheckGlyph, CopyGlyph, StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME } from '../../samples'

export const title = 'Searched options, colours and ratios'

/**
 * Fonts cuts this list by position: the first two stand in the open group and the rest under
 * 'Others'. The order here therefore decides the group.
 */
const FONTS = ['Inter', 'Lora', 'Noto Sans', LONG_NAME]
/**
 * A font without an entry gives undefined, and so has no hint.
 */
const HINTS: Record<string, string> = { Inter: 'Plain', Lora: 'With serifs' }
const RATIOS = ['auto', '1:1', '16:9', '9:16', '3:2', '2:3', '21:9', '5:4', '4:5', '1:4']
const COLORS = [
  { value: '#d93025', label: 'Red' },
  { value: '#188038', label: 'Green' },
  { value: '#1a73e8', label: 'Blue' },
  { value: '#f9ab00', label: 'Amber' },
]
const SIZES = ['2xs', 'xs', 'sm', 'md', 'lg', 'xl', '2xl']

/**
 * The given props are spread after the defaults but before value and onChange. A caller can thus
 * replace groups or icons, while the choice always stays with the state in here.
 */
function Fonts(props: Partial<OptionComboboxProps>) {
  // A value from the caller is only the start. Later changes of that prop have no effect, because
  // useState reads its argument on the first render alone.
  const [value, setValue] = useState(props.value ?? 'Lora')
  return (
    <OptionCombobox
      groups={[{ options: FONTS.slice(0, 2) }, { heading: 'Others', options: FONTS.slice(2), collapsed: true }]}
      getHint={(font) => HINTS[font]}
      getDetail={(font) =>
        font === 'Lora' ? 'For long texts that are read from the first line to the last' : undefined
      }
      renderIcon={() => <StarGlyph className="size-4" />}
      {...props}
      value={value}
      onChange={setValue}
    />
  )
}

/**
 * Opens a toolbar at the place of the button. The rectangle is the only state: null means closed,
 * so there can be no open toolbar without a place.
 */
function FormatToolbar() {
  const [rect, setRect] = useState<AnchorRect | null>(null)
  return (
    <>
      <Button
        onClick={({ currentTarget }) => {
          // Measured in the click handler, where currentTarget is still the button; React clears
          // it once the handler is done. The numbers are relative to the viewport and are a
          // snapshot, so they do not follow when the page scrolls.
          const { x, y, width, height } = currentTarget.getBoundingClientRect()
          // Takes only the four fields that are needed into a plain object. Each click makes a new
          // one, so a button that has moved is measured afresh.
          setRect({ x, y, width, height })
        }}
      >
        Show a toolbar here
      </Button>
      <AnchoredToolbar open={rect !== null} onOpenChange={() => setRect(null)} rect={rect} aria-label="Format">
        <Button variant="quiet" icon={<CheckGlyph />} aria-label="Accept" />
        <Button variant="quiet" icon={<CopyGlyph />} aria-label="Copy" />
      </AnchoredToolbar>
    </>
  )
}

/**
 * The first two colour rows share one value, so a pick in either shows in both. The third shows
 * the same colour but is disabled and has no handler. The fonts drawn by FiveHundred put their
 * number into the label, which gives each list a name of its own.
 */
export default function ColorsAndRatios() {
  const [color, setColor] = useState('#1a73e8')
  const [opacity, setOpacity] = useState(0.46)
  const [ratio, setRatio] = useState('16:9')
  const [fruit, setFruit] = useState('a')
  // Spread into both icon lists, which differ only in name and search. They share the state, so a
  // choice in one is the choice in the other.
  const icons = {
    icon: <StarGlyph />,
    value: fruit,
    onValueChange: setFruit,
    items: ['Apples', 'Pears'].map((label) => ({
      id: label,
      value: label,
      label,
      icon: <StarGlyph />,
      href: `https://${label}.example`,
    })),
  }
  return (
    <>
      <Example title="Searched options" className="grid max-w-sm gap-2">
        <Fonts ariaLabel="Font" />
        <Fonts ariaLabel="Compact" compact value="" />
        <Fonts ariaLabel="As high as a button" height="control" value={LONG_NAME} />
        <Fonts ariaLabel="Inline" variant="inline" />
        <Fonts ariaLabel="Tile" variant="tile" />
        <Fonts ariaLabel="Add a font" variant="add" placeholder="Add a font" addLine="From the organization's own" />
        <Fonts ariaLabel="Off" disabled />
      </Example>
      <Example title="Ratios and icons">
        <div className="w-48">
          <AspectRatioSelect value={ratio} onChange={setRatio} options={RATIOS} />
        </div>
        <IconSelect {...icons} ariaLabel="Plain icon list" />
        <IconSelect {...icons} ariaLabel="Searched icon list" searchable />
        <FormatToolbar />
      </Example>
      <Example title="Colours" className="grid justify-items-start gap-3">
        <ColorSwatchRow colors={COLORS} value={color} onChange={setColor} custom={{ dialog: true }} />
        <ColorSwatchRow colors={COLORS} value={color} onChange={setColor} custom size="lg" aria-label="Large" />
        <ColorSwatchRow colors={COLORS} value={color} disabled aria-label="Off" />
        <div className="flex flex-wrap items-center gap-2">
          {SIZES.map((size) => (
            <Swatch key={size} size={size} label={`Size ${size}`} fill="#0f766e" selected />
          ))}
          <Swatch label="Square" shape="square" size="lg" fill="linear-gradient(#0f766e, #1a73e8)" ink="light">
            <StarGlyph className="size-4" />
          </Swatch>
        </div>
        <div className="grid w-full max-w-sm grid-cols-3 gap-2">
          <Swatch label="Cell" shape="cell" fill="#fde68a" selected />
          <Swatch label="Meadow" caption="Meadow" fill="#bbf7d0" selected />
          <Swatch label={LONG_NAME} caption={LONG_NAME} fill="#bfdbfe" selected={false} dimmed />
        </div>
        <div className="w-64">
          <OpacitySlider value={opacity} onChange={setOpacity} />
        </div>
      </Example>
      <FiveHundred draw={(number) => <Fonts ariaLabel={`Font ${number}`} compact />} />
    </>
  )
}
