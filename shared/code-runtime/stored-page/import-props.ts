// Which components a page file may import, and the properties that each takes.

/** How a property's value is read: as any text, a length, a number, a truth, a text or list of texts, or an address. */
export type ImportPropKind = 'text' | 'size' | 'num' | 'bool' | 'texts' | 'url' | 'src'

/**
 * Maps a property's name to how its value is read. An empty map, as `CardHeader` has, means that
 * the component takes no properties of its own.
 */
export type ImportProps = Readonly<Record<string, ImportPropKind>>

export interface StoredPageImport {
  /**
   * The module as an import statement names it, such as `next/link`.
   */
  readonly from: string
  /** By the imported name; a function where every name of a form counts. */
  readonly components: Readonly<Record<string, ImportProps>> | ((name: string) => ImportProps | undefined)
}

/**
 * These four stand apart from the tables below, none of which repeats them.
 */
export const COMMON_IMPORT_PROPS: ImportProps = { className: 'text', id: 'text', title: 'text', role: 'text' }

const BUTTON: ImportProps = { variant: 'text', size: 'text', disabled: 'bool', type: 'text' }
/**
 * Shared by `TableHead` and `TableCell`, so a change here reaches both.
 */
const CELL: ImportProps = { colSpan: 'num', rowSpan: 'num', scope: 'text' }

/** By the module of the design system that holds them. */
const DESIGN_SYSTEM_MODULES: Readonly<Record<string, Readonly<Record<string, ImportProps>>>> = {
  button: { Button: BUTTON },
  badge: { Badge: { variant: 'text' } },
  card: {
    Card: {},
    CardHeader: {},
    CardTitle: {},
    CardDescription: {},
    CardContent: {},
    CardFooter: {},
    CardAction: {},
  },
  separator: { Separator: { orientation: 'text', decorative: 'bool' } },
  skeleton: { Skeleton: {} },
  alert: { Alert: { variant: 'text' }, AlertTitle: {}, AlertDescription: {} },
  avatar: { Avatar: {}, AvatarImage: { src: 'src', alt: 'text' }, AvatarFallback: { delayMs: 'num' } },
  table: {
    Table: {},
    TableHeader: {},
    TableBody: {},
    TableRow: {},
    TableCaption: {},
    TableFooter: {},
    TableHead: CELL,
    TableCell: CELL,
  },
  tabs: {
    Tabs: { defaultValue: 'text', value: 'text', orientation: 'text' },
    TabsList: {},
    TabsTrigger: { value: 'text', disabled: 'bool' },
    TabsContent: { value: 'text', forceMount: 'bool' },
  },
  accordion: {
    Accordion: { type: 'text', collapsible: 'bool', defaultValue: 'texts', value: 'texts', disabled: 'bool' },
    AccordionItem: { value: 'text', disabled: 'bool' },
    AccordionTrigger: {},
    AccordionContent: { forceMount: 'bool' },
  },
  tooltip: {
    Tooltip: { delayDuration: 'num', defaultOpen: 'bool' },
    TooltipTrigger: {},
    TooltipContent: { side: 'text', align: 'text', sideOffset: 'num' },
    TooltipProvider: { delayDuration: 'num', skipDelayDuration: 'num' },
  },
  progress: { Progress: { value: 'num', max: 'num' } },
  label: { Label: { htmlFor: 'text' } },
}

/**
 * Merges the modules into one map by component name, for imports from the design system as a
 * whole. If two modules held the same name, the later one would win, so names must stay unique
 * across them.
 */
const ALL_OF_DESIGN_SYSTEM = Object.assign({}, ...Object.values(DESIGN_SYSTEM_MODULES))

const LINK: ImportProps = {
  href: 'url',
  target: 'text',
  rel: 'text',
  prefetch: 'bool',
  replace: 'bool',
  scroll: 'bool',
}

/**
 * The address has the kind `src`, not the `url` of links, and the two sides are lengths, while
 * `quality` is a plain number.
 */
const IMAGE: ImportProps = {
  src: 'src',
  alt: 'text',
  width: 'size',
  height: 'size',
  fill: 'bool',
  sizes: 'text',
  priority: 'bool',
  quality: 'num',
  loading: 'text',
  unoptimized: 'bool',
}

const ICON: ImportProps = { size: 'size', color: 'text', strokeWidth: 'size', absoluteStrokeWidth: 'bool' }

/**
 * `Camera` passes. `createIcon` fails for its small first letter, `LucideProvider` for its ending,
 * and `Icon` by name, because it needs the shape to draw as a property.
 */
const isIconName = (name: string) =>
  /^[A-Z][A-Za-z0-9]*$/.test(name) && name !== 'Icon' && !/(?:Provider|Context)$/.test(name)

/**
 * `next/link` and `next/image` list the same properties under `default` and under a name, so that
 * both ways of importing them work. The last entries are derived: `button` becomes
 * `@/components/ui/button`. A component added to `DESIGN_SYSTEM_MODULES` can therefore be imported
 * from its own module and from both design system entries.
 */
export const STORED_PAGE_IMPORT_PROPS: readonly StoredPageImport[] = [
  { from: 'lucide-react', components: (name) => (isIconName(name) ? ICON : undefined) },
  {
    from: '@quendal/icons',
    components: { DynamicIcon: { name: 'text', color: 'text', size: 'num', fallbackIcon: 'text' } },
  },
  { from: 'next/link', components: { default: LINK, Link: LINK } },
  { from: 'next/image', components: { default: IMAGE, Image: IMAGE } },
  { from: '@quendal/design-system/controls', components: ALL_OF_DESIGN_SYSTEM },
  { from: '@quendal/design-system', components: ALL_OF_DESIGN_SYSTEM },
  ...Object.entries(DESIGN_SYSTEM_MODULES).map(([module, components]) => ({
    from: `@/components/ui/${module}`,
    components,
  })),
]
