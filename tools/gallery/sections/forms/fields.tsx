/*
 * Lays out the text inputs, checkboxes and labels in their looks, sizes and states. The page holds
 * no state: examples that start with content use `defaultValue` or `defaultChecked`, and the
 * inputs keep what is typed. Most inputs get their placeholder and accessible name from one small
 * helper, so that the two cannot drift apart. The densities are read from the table that the
 * design system exports, so an entry added there appears here by itself.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import {
  BasicInput,
  EnterInput,
  Field,
  INPUT_DENSITIES,
  Input,
  InputWithPrefix,
  Label,
  SearchField,
} from '@quendal/design-system/fields'
import { XGlyph } from '@quendal/icons/glyphs'
import { EnvelopeClosedIcon15, LockClosedIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME } from '../../samples'

export const title = 'Fields'

/**
 * Columns are at least 13rem wide and share what is left. The inner `min` lets a column shrink to
 * 100% in a narrower container: at 10rem there is one column of 10rem, where a bare 13rem would
 * overflow.
 */
const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(min(13rem,100%),1fr))] gap-3'

/**
 * Gives props to spread: `named('Plain')` is the placeholder "Plain" and the aria-label "Plain". A
 * prop of the same name written after the spread would win over it.
 */
const named = (name: string) => ({ placeholder: name, 'aria-label': name })

/**
 * In the mapped lists the variant, density or size is at once the React key, the prop and the
 * visible text, so a value may stand only once in its list. The mixed checkbox starts from the
 * string "indeterminate", not from a boolean.
 */
export default function Fields() {
  return (
    <>
      <Example title="Field" className={GRID}>
        <Field fill {...named('Plain')} />
        <SearchField
          defaultValue="Invoices"
          end={<Button variant="quiet" placement="cell-glyph" icon={<XGlyph />} aria-label="Clear" />}
        />
        <Field fill filled {...named('Filled')} />
        <Field fill underline {...named('Underline')} />
        <Field fill bare {...named('Bare')} />
        <Field fill mono {...named('Mono')} defaultValue={LONG_NAME} />
        <Field fill masked type="password" icon={<LockClosedIcon15 />} {...named('Masked')} defaultValue="secret" />
        <Field fill aria-invalid {...named('Invalid')} />
        <Field fill disabled {...named('Switched off')} />
        <Field fill size="strip" {...named('Strip')} />
        <Field size="block" {...named('Block')} />
        <SearchField hero placeholder="Hero" />
        <Field swatch type="color" aria-label="Swatch" defaultValue="#0f766e" />
      </Example>
      <Example title="Input" className={GRID}>
        {['default', 'outline', 'secondary', 'ghost', 'link', 'primary', 'destructive'].map((variant) => (
          <Input key={variant} variant={variant} aria-label={variant} defaultValue={variant} />
        ))}
        <Input invalid {...named('Invalid')} />
        <Input disabled {...named('Switched off')} />
        <BasicInput {...named('Basic')} />
        <EnterInput {...named('Press Enter')} onEnter={() => toast.success('Sent')} />
        <InputWithPrefix prefix={<EnvelopeClosedIcon15 />} {...named('With a prefix')} />
      </Example>
      <Example title="Its densities" className={GRID}>
        {Object.keys(INPUT_DENSITIES).map((density) => (
          <Input key={density} density={density} {...named(density)} />
        ))}
      </Example>
      <Example title="Checkbox and label" className="gap-x-5 gap-y-3">
        {['xs', 'sm', 'md', 'lg', 'touch'].map((size) => (
          <Label key={size} gap="md">
            <Checkbox size={size} defaultChecked /> {size}
          </Label>
        ))}
        <Label gap="md" weight="normal">
          <Checkbox /> Empty
        </Label>
        <Label gap="md" tone="warning">
          <Checkbox defaultChecked="indeterminate" /> Mixed
        </Label>
        <Label gap="md" tone="muted" size="sm" caps>
          <Checkbox disabled defaultChecked /> Off
        </Label>
      </Example>
      <FiveHundred draw={(number) => <Field width="sm" {...named(`Field ${number}`)} />} />
    </>
  )
}
