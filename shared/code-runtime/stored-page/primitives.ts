/** A part of the site that page files draw by its name. */
export interface StoredPagePrimitive {
  /** A leaf is drawn in place; an island has a life of its own. */
  readonly cls: 'leaf' | 'island'
  /**
   * The names of the props that belong to the part. An island's list starts with `className`,
   * which `island` puts there; a leaf's list holds just what its entry spells out.
   */
  readonly props: readonly string[]
  /** The texts it shows by itself. */
  readonly words: readonly string[]
  /**
   * Free wording: it says what the part is or shows, and in some entries also who sees it, such as
   * "members only" for `KpiBoard`.
   */
  readonly what: string
}

/**
 * `words` is fixed to an empty list, so a part that shows texts of its own does not fit this
 * helper. `className` is not added either: a leaf that takes it must list it, as all four below
 * do.
 */
const leaf = (props: readonly string[], what: string): StoredPagePrimitive => ({ cls: 'leaf', props, words: [], what })
/**
 * Puts `className` in front of the given props: `['label']` becomes `['className', 'label']`, and
 * an empty list still yields `['className']`. An entry that named it again would list it twice.
 * The class `island` is not the node kind `island` of the page tree, which stands for a part of
 * the file's own browser code.
 */
const island = (props: readonly string[], words: readonly string[], what: string): StoredPagePrimitive => ({
  cls: 'island',
  props: ['className', ...props],
  words,
  what,
})

/**
 * The keys are the names that page files use, and `ACCOUNT_PARTS` repeats three of them. The
 * `Record<string, …>` type forgets the exact keys, so the compiler does not notice when a renamed
 * part no longer matches there. This is a plain object: a lookup of `constructor` finds an
 * inherited value unless the reader asks for own keys. Nothing here ties `words` to what a part
 * really shows, so a change of its wording has to be made in both places.
 */
export const STORED_PAGE_PRIMITIVES: Readonly<Record<string, StoredPagePrimitive>> = {
  Link: leaf(
    ['href', 'className', 'target', 'rel', 'aria-label', 'title', 'children'],
    'a link (a plain anchor with an address becomes this)',
  ),
  Image: leaf(
    ['src', 'alt', 'className', 'width', 'height', 'loading'],
    'an image by address (a plain image element becomes this)',
  ),
  Icon: leaf(['name', 'className', 'size', 'aria-label'], 'an icon of the icon set by name, e.g. "phone"'),
  PlatformMark: leaf(['name', 'className', 'size'], 'a network\'s logo by its key, e.g. "instagram"'),
  AccountMenu: island(
    ['label'],
    ['Account', 'Sign out'],
    "the signed-in person's menu (their address, Account, Sign out)",
  ),
  PhoneMenu: island(
    ['items', 'label'],
    ['Menu'],
    'the phone menu button and its sheet over `items` (each with label and href)',
  ),
  SignIn: island(
    [],
    [
      'Continue with Quendal',
      'Email',
      'Email me a code',
      'Sign-in code',
      'Sign in',
      'Use a different address',
      'Use a password',
      'Email me a code instead',
      'Password',
    ],
    "the company's sign-in: one tap for people signed in to the platform, an emailed code, a password; it comes back to the page asked for",
  ),
  StatusLookup: island(
    [],
    [
      'Reference number',
      'Email you used',
      'Check status',
      'Checking…',
      'Reference',
      'Item',
      'Status',
      'Received',
      'Updated',
    ],
    'the reference lookup: a reference number and an email in, the status words and two dates out',
  ),
  RequestAccess: island(
    ['title'],
    ['Request access', 'Request sent'],
    "asks for access to this page (signed-in visitors only; the request goes to the company's admins)",
  ),
  AccountProfile: island(
    [],
    ['Profile and settings'],
    "the signed-in person's name and email and the way to their profile and settings",
  ),
  KpiBoard: island(
    ['adminOnly'],
    ['No numbers yet', 'Each table you keep shows here, live', 'Open the Hub', 'new this week', 'Week of'],
    "the company's numbers: a tile per table, the weekly chart and the status split (members only; the file draws the heading)",
  ),
  MyDay: island(
    [],
    [
      'My day',
      'Tasks',
      'Calendar',
      'Nothing due today',
      'Nothing on your calendar',
      'Overdue',
      'Today',
      'Sign in to see your day',
      'Sign in',
      'Reading your day',
      'Your day could not be read',
      'more',
    ],
    "the visitor's own tasks due today or overdue and next calendar items across all their organizations, with ways to Tasks and Calendar; a sign-in way for anyone else",
  ),
  YourPortal: island(
    [],
    ['Search', 'Sign out'],
    "the signed-in client's own portal here: their records, forms to fill, documents and search; nothing for anyone else",
  ),
}

/** Stands where a part of the site cannot be drawn. */
export const PART_NOT_AVAILABLE = 'This part is not available'

/** The hooks of page files, each with the key of the site data that it reads. */
export const STORED_PAGE_HOOKS = {
  useCompany: 'company',
  useViewer: 'viewer',
  useNav: 'nav',
  useSite: 'site',
  usePlaced: 'placed',
  useSignIn: 'signIn',
  useMine: 'mine',
  useSections: 'sections',
  useTeams: 'teams',
  usePeople: 'people',
  useKpis: 'kpis',
  useTeam: 'team',
  useForm: 'form',
  useMembership: 'membership',
} as const

/** What `AccountMenu` runs. */
export const SIGN_OUT_ACTION = 'sign_out'

/** Under this key, browser code gets the account's addresses. */
export const ACCOUNT_KEY = 'account'

/** The parts that need the account's addresses. */
export const ACCOUNT_PARTS = ['AccountMenu', 'AccountProfile', 'SignIn'] as const
