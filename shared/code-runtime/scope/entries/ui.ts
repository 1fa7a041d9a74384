/*
 * Builds an entry for each design system piece from a table of path endings and export names. The
 * table is the single place to add a piece: `package-modules` goes through the finished entries
 * and gives every path a loader. These loaders all return the same `UI_NAMESPACE`, so the lists
 * here describe what a path offers and do not cut the loaded object down.
 */
import { named } from './entry'

/**
 * The bare name comes first, then the name with each part: `family('Popover', 'Trigger Content')`
 * gives `Popover`, `PopoverTrigger` and `PopoverContent`. Parts are split at single spaces, so a
 * doubled space would add the bare name again.
 */
const family = (name: string, parts: string) => [name, ...parts.split(' ').map((part) => `${name}${part}`)]

/** Each a piece of the design system under the path that much generated code writes. */
const PIECES: Readonly<Record<string, readonly string[]>> = {
  button: ['Button', 'buttonVariants'],
  input: ['Input'],
  textarea: ['Textarea'],
  card: family('Card', 'Action Content Description Footer Header Title'),
  label: ['Label'],
  select: [
    ...family('Select', 'Content Group Item Label ScrollDownButton ScrollUpButton Separator Value'),
    'selectTriggerVariants',
    'SelectTrigger',
    'SelectTriggerLegacy',
  ],
  slider: ['Slider'],
  switch: ['Switch'],
  tabs: family('Tabs', 'Content List Trigger TriggerCore ListLegacy TriggerLegacy TriggerCoreLegacy'),
  badge: ['Badge', 'badgeVariants'],
  tooltip: family('Tooltip', 'Content Provider Trigger'),
  accordion: [...family('Accordion', 'Content Item Trigger'), 'useAccordionSize'],
  collapsible: family('Collapsible', 'Content Trigger'),
  progress: ['Progress'],
  separator: ['Separator'],
  'scroll-area': ['ScrollArea', 'ScrollBar'],
  dialog: [
    ...family('Dialog', 'Close Content ContentPrimitive Description Footer Header Overlay Portal Title Trigger'),
    'useDialogContainer',
  ],
  sheet: family('Sheet', 'Portal Overlay Trigger Close Content Header Footer Title Description'),
  'dropdown-menu': family(
    'DropdownMenu',
    'CheckboxItem Content Group Item Label Portal RadioGroup RadioItem Separator Shortcut Sub SubContent SubTrigger Trigger',
  ),
  table: family('Table', 'Body Caption Cell Footer Head Header Row'),
  checkbox: ['Checkbox'],
  'radio-group': ['RadioGroup', 'RadioGroupItem'],
  popover: family('Popover', 'Trigger Content Anchor'),
  avatar: family('Avatar', 'Fallback Image'),
  alert: [...family('Alert', 'Description Title'), 'alertVariants'],
  skeleton: ['Skeleton'],
  toggle: ['Toggle'],
  'toggle-group': ['ToggleGroup', 'ToggleGroupItem'],
  'hover-card': family('HoverCard', 'Content Trigger'),
  'alert-dialog': family('AlertDialog', 'Action Cancel Content Description Footer Header Overlay Portal Title Trigger'),
  drawer: family('Drawer', 'Close Content Description Footer Header Title Trigger'),
  command: family('Command', 'Empty Group Input Item List Separator Shortcut'),
}

const ours = named('package')

/**
 * The key becomes the end of the path unchanged, while the description gets spaces for hyphens:
 * `radio-group` gives `@/components/ui/radio-group` and "radio group". With no `provides`, a tag
 * such as `<Button` does not demand an entry; its import does.
 */
export const UI_ENTRIES = Object.entries(PIECES).map(([name, exports]) =>
  ours(`@/components/ui/${name}`, exports, `The design system's ${name.replaceAll('-', ' ')}.`),
)
