/*
 * Describes the basic imports open to stored code as plain data; nothing is loaded here. Small
 * helpers fix the owner and the strategy, and the finished list goes first into `SCOPE_ENTRIES`.
 * From there `demandedScopeEntries` picks entries by path and flags, keeping the registry's order,
 * while `scopeEntryState` finds a loader by the path alone.
 */
import { named, type ScopeEntry, spread } from './entry'

/**
 * The owner is a label and loads nothing. The loader stands under the same path in the map of
 * `package-modules`; a path with no loader there, and none from the page, ends as `missing`.
 */
const ours = named('package')
const oursWhole = spread('package')
/**
 * The package has no loader for these paths, so they stay `missing` until the page hands them to
 * `provideScopeEntries`.
 */
const ofHost = named('host')
/**
 * Bars the way in through a used name: `demandedScopeEntries` looks at `provides` only where
 * `core` is not set. Such an entry needs an import of its exact path, or `alwaysDemanded`, which
 * brings the icon set even to a source that draws no icon.
 */
const CORE = { core: true } as const

/**
 * Two paths share this list, and `iconResolver` in `package-modules` returns these same four names
 * for both. A name added here has to be added there too.
 */
const ICONS = ['DynamicIcon', 'renderIcon', 'getIconComponent', 'RecordTypeIcon']

/**
 * These names are not in `provides`, so a bare `useState(0)` does not make `demandedScopeEntries`
 * return `react`; an import from it does.
 */
const REACT = [
  'useState',
  'useEffect',
  'useMemo',
  'useCallback',
  'useRef',
  'useReducer',
  'useContext',
  'useLayoutEffect',
  'useInsertionEffect',
  'useImperativeHandle',
  'useId',
  'useDebugValue',
  'useDeferredValue',
  'useSyncExternalStore',
  'useTransition',
  'useOptimistic',
  'useActionState',
  'Fragment',
  'forwardRef',
  'createContext',
  'memo',
  'Children',
  'cloneElement',
  'isValidElement',
  'createElement',
  'startTransition',
  'Suspense',
]

/** React, icons, what replaces a web framework's own modules, and the design system. */
export const CORE_ENTRIES: readonly ScopeEntry[] = [
  ours('react', REACT, "React's hooks, and what makes and wraps elements.", {
    ...CORE,
    exportMap: { default: 'React' },
  }),
  oursWhole('lucide-react', 'Every icon of the set by its name. A name that it lacks draws a marked note.', {
    ...CORE,
    alwaysDemanded: true,
    safeProxy: true,
  }),
  ours('@quendal/icons', ICONS, "Any icon by a name in a text, and a record type's own stored icon.", CORE),
  oursWhole(
    '@quendal/icons/app-icons/feature',
    "A platform feature's own icon and name by its id: `FeatureIcon` and `featureLabel`.",
  ),
  ours('@/components/official/icons/IconResolver', ICONS, 'The older path of `@quendal/icons`.', CORE),
  ours('@/lib/utils', ['cn'], 'Joins class names; of two that contradict each other the later one holds.', CORE),
  ours('clsx', ['clsx'], 'Joins class names, as `cn` does.', { ...CORE, exportMap: { default: 'clsx' } }),
  ours('tailwind-merge', ['twMerge', 'twJoin', 'extendTailwindMerge'], 'Joins class names, as `cn` does.', CORE),
  ours(
    'class-variance-authority',
    ['cva', 'cx'],
    'The classes of a component from a base, variants, their defaults and compounds.',
    CORE,
  ),
  ours('next/link', ['Link'], 'A plain link. Routing options are dropped.', {
    ...CORE,
    exportMap: { default: 'Link' },
  }),
  ours('next/image', ['Image'], 'A plain image that loads when it is near. `fill` covers the parent.', {
    ...CORE,
    exportMap: { default: 'Image' },
  }),
  ours(
    'next/navigation',
    ['useRouter', 'usePathname', 'useSearchParams', 'useParams', 'redirect', 'notFound'],
    "The browser's address.",
    CORE,
  ),
  ours('sonner', ['toast', 'Toaster'], 'Small notices, drawn where the code draws `Toaster`.', CORE),
  oursWhole('@quendal/site', "The parts and hooks of a company's page, fed by the page's own data.", CORE),
  oursWhole(
    '@quendal/design-system/controls',
    'The controls: Button, Field, SearchField, Select, SegmentedControl, Tabs, Badge, Switch, Textarea and more.',
    CORE,
  ),
  oursWhole(
    '@quendal/design-system',
    'The surfaces of the design system: Card, Dialog, Popover, Tooltip, Table, Accordion and more.',
  ),
  ofHost(
    '@/components/agent-copy/CopyButtons',
    ['CopyButtons'],
    "The bar with Copy, Copy for AI, JSON and Export, from the caller's builders.",
  ),
  ofHost('@/components/agent-copy/CopyForAiButton', ['CopyForAiButton'], 'A single Copy for AI button.'),
  ofHost('@quendal/rich-content/copy/ContentActions', ['ContentActions'], 'The actions on a piece of rich content.'),
  ofHost(
    '@quendal/rich-content/kind-kit/OperationResult',
    ['OperationResult'],
    "An operation's status, counters and references, with its full source.",
  ),
]
