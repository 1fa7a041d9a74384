/*
 * Works out from an access level which actions a person is offered on something, and words the
 * reason for those that are not. A level read from the store is first normalized, then compared
 * with what each action needs, and then narrowed for tables with fixed columns. The result carries
 * its own `why`, so a screen can show the flag and the explanation from one object. As long as the
 * level is unknown, every action is refused.
 */
import { recordOf } from '@quendal/data/stored-values'
import { type AccessLevel, accessLevelOf, levelReaches, type RecordsError, type RecordTable } from '@quendal/records'

/**
 * `edit_content` and `editor` share one name on purpose of the wording below: `accessSentence` has
 * a separate form for when both sides are called the same.
 */
export const LEVEL_WORDS: Readonly<Record<AccessLevel, string>> = {
  viewer: 'View access',
  commenter: 'Comment access',
  edit_content: 'Edit access',
  editor: 'Edit access',
  admin: 'Full access',
}

/** What each action needs, and how a sentence names it. */
const ACTIONS = {
  read: { needs: 'viewer', phrase: 'open this' },
  comment: { needs: 'commenter', phrase: 'leave a comment' },
  write: { needs: 'edit_content', phrase: 'change anything here' },
  add: { needs: 'edit_content', phrase: 'add a row here' },
  organise: { needs: 'editor', phrase: 'organize this' },
  remove: { needs: 'editor', phrase: 'archive this' },
  share: { needs: 'editor', phrase: 'pass this on to somebody else' },
  structure: { needs: 'admin', phrase: 'change the columns of this table' },
} as const satisfies Record<string, { needs: AccessLevel; phrase: string }>

export type RightsAction = keyof typeof ACTIONS

const ACTION_NAMES = Object.keys(ACTIONS) as RightsAction[]

export const LEVEL_NEEDED = Object.fromEntries(
  ACTION_NAMES.map((action) => [action, ACTIONS[action].needs]),
) as Readonly<Record<RightsAction, AccessLevel>>

type Allowed = Readonly<Record<RightsAction, boolean>>

export interface Rights extends Allowed {
  readonly level?: AccessLevel
  /** False until the person's level has been read. */
  readonly known: boolean
  /** Why an action is not offered. */
  why(action: RightsAction): string
}

export interface TableRights extends Rights {
  /** The same as `structure`. */
  readonly admin: boolean
  /** Why the columns can't be changed; empty when they can. */
  readonly reason: string
}

const CHECKING = 'Checking what you may do here. Nothing is offered until then.'
const NOT_GIVEN = 'You have not been given this. Ask somebody with Full access on it to share it with you.'
const SHIPPED =
  'This is one of the tables the platform ships, so its columns are not changed from a screen. Make your own table to change columns.'
const LOCKED = 'This database is locked, so its columns and settings are read-only. Unlock it to change them.'

/**
 * Presumes a refusal: it words why the level falls short without comparing the two levels, so ask
 * only about an action that is not offered.
 */
export function accessSentence(
  action: RightsAction,
  level: AccessLevel | null | undefined,
  needed: AccessLevel = LEVEL_NEEDED[action],
): string {
  if (!level) return NOT_GIVEN
  const [has, takes, { phrase }] = [LEVEL_WORDS[level], LEVEL_WORDS[needed], ACTIONS[action]]
  // An `edit_content` person who wants to archive needs `editor`, and both read "Edit access".
  // Naming both would say that they have what it takes.
  return has === takes
    ? `Your ${has} here is not enough to ${phrase}. Ask somebody with Full access on it to move you up.`
    : `You have ${has} here, and it takes ${takes} to ${phrase}. Ask somebody with Full access on it to move you up.`
}

export function rightsFromLevel(
  level: AccessLevel | null | undefined,
  known = true,
  levelToAdd: AccessLevel = LEVEL_NEEDED.add,
): Rights {
  // Only adding rows varies by table. The flag and `why` both go through here, so that they agree
  // on the level needed.
  const neededFor = (action: RightsAction) => (action === 'add' ? levelToAdd : LEVEL_NEEDED[action])
  const allowed = Object.fromEntries(
    ACTION_NAMES.map((action) => [action, known && levelReaches(level, neededFor(action))]),
  ) as Allowed
  return {
    ...allowed,
    ...(known && level && { level }),
    known,
    // Uses the arguments and not `this`, so it keeps working when the object is spread into
    // another one.
    why: (action) => (known ? accessSentence(action, level, neededFor(action)) : CHECKING),
  }
}

/**
 * Viewers may add rows unless the table says exactly false; a missing setting counts as
 * permission. With false it takes `editor`, so `edit_content` is not enough.
 */
export const addRowLevel = (table: RecordTable | null | undefined): AccessLevel =>
  table?.members_add_rows === false ? 'editor' : 'viewer'

/** A level that can't be read, or has a name of later days, counts as that of an editor: the store decides in the end. */
export function levelFromAnswer(
  refusal: Pick<RecordsError, 'code'> | null | undefined,
  level: AccessLevel | null | undefined,
): AccessLevel | undefined {
  if (!refusal) return level ? (accessLevelOf(level) ?? 'editor') : undefined
  // Only these two codes say that the person has no access. Another failure says nothing about the
  // level, so editing stays on offer.
  return refusal.code === 'door' || refusal.code === 'not_found' ? undefined : 'editor'
}

/**
 * Replaces the flag and its explanation together; the other actions keep their answers.
 */
const withoutStructure = (rights: Rights, sentence: string): Rights => ({
  ...rights,
  structure: false,
  why: (action) => (action === 'structure' ? sentence : rights.why(action)),
})

export function tableRights(
  table: RecordTable | null | undefined,
  level: AccessLevel | null | undefined,
  known: boolean,
): Rights {
  // Without a table the third argument is undefined, so the default of `rightsFromLevel` applies
  // and adding takes `edit_content`.
  const rights = rightsFromLevel(level, known, table ? addRowLevel(table) : undefined)
  // Tested before the lock, so a shipped table that is also locked does not tell people to unlock
  // it.
  if (table?.is_kernel) return withoutStructure(rights, SHIPPED)
  return recordOf(table?.metadata).locked === true ? withoutStructure(rights, LOCKED) : rights
}

/**
 * Must come after `tableRights`, since it copies `structure` into `admin` and asks `why` for the
 * reason at this moment.
 */
export const withAdmin = (rights: Rights, reason?: string): TableRights => ({
  ...rights,
  admin: rights.structure,
  reason: reason ?? (rights.structure ? '' : rights.why('structure')),
})

export const UNKNOWN_RIGHTS = rightsFromLevel(undefined, false)
export const UNKNOWN_TABLE_RIGHTS = withAdmin(UNKNOWN_RIGHTS)
