// A block's tasks or transcript go into the application around: through the web host of an island, else through a
// dialog, when the host offers the door that it needs.

import { clientLazy } from '@quendal/kit/lazy'
import { loadTasksImport, loadTranscriptImport } from '@quendal/rich-content/late-parts'
import { type ComponentType, Suspense, useEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { useActsOffered } from '../../host/contexts/acts'
import { type TaskItem, useIslandWebHost } from '../../host/contexts/islands'
import { awaitHostLoader } from '../../host/loader'
import { warnHostMissing } from '../../host/missing'
import { hostStoreVersion, readHostCapability, subscribeHost, useHostCapability } from '../../host/store'

/**
 * A door's loader. It is handed on to the dialog as a prop and never called here.
 */
export type LoadImportHost = () => Promise<unknown>

interface DialogProps {
  isOpen: boolean
  onClose(): void
}

interface Task {
  readonly id: string
  readonly title: string
  readonly checked?: boolean
  readonly children?: readonly Task[]
}

type ImportSource =
  | { readonly kind: 'tasks'; readonly title: string; readonly data: readonly Task[] }
  | { readonly kind: string; readonly title: string; readonly data: unknown }

export interface ImportIntoTasksProps extends DialogProps {
  source: ImportSource
  /** Ticks by the task's id; they win over the task's own. */
  checkboxState?: Readonly<Record<string, boolean>>
}

/**
 * What the late-loaded dialog gets on top of the caller's props. `ImportIntoTasksDialog` fills
 * these in from the host's record, so its own callers don't pass them.
 */
export interface TasksImportProps extends ImportIntoTasksProps {
  loadTasksHost: LoadImportHost
  ProjectPicker?: ComponentType<Readonly<Record<string, unknown>>>
  onTasksImported?(imported: unknown): void
}

interface ImportTranscriptProps extends DialogProps {
  segments?: readonly unknown[]
}

export interface TranscriptImportProps extends ImportTranscriptProps {
  loadTranscriptsHost: LoadImportHost
  onTranscriptImported?(imported: unknown): void
}

/**
 * `member` is the name looked up in the host's app record, `label` the word for the console when
 * asking it fails.
 */
const DOORS = {
  tasks: { member: 'tasksHost', label: 'task' },
  transcript: { member: 'TranscriptImport', label: 'transcript' },
} as const

type Door = keyof typeof DOORS

/**
 * Asks the host's member for its loader. A member that is no function, an answer of null and a
 * throw all come out as undefined, so callers have a single case for a closed door. Each failing
 * call logs again, so call it from a memo and not from the bare draw.
 */
function offeredDoor(door: Door): LoadImportHost | undefined {
  const { member, label } = DOORS[door]
  const offer = readHostCapability('app')?.[member]
  if (typeof offer !== 'function') return undefined
  try {
    return offer() ?? undefined
  } catch (error) {
    console.error(`rich-content: the host's ${label} door could not be offered`, error)
    return undefined
  }
}

/**
 * Tells whether to offer the import at all. Without acts the `&&` stops before the host is asked.
 * The effect sets off the host's loader, and a host that registers later changes the version,
 * which asks the door anew.
 */
function useCanImport(door: Door): boolean {
  const actsOffered = useActsOffered()
  useEffect(() => void awaitHostLoader(), [])
  // Asked once for each change of the host, since the answer may be new at each call and a failing door is logged.
  const version = useSyncExternalStore(subscribeHost, hostStoreVersion, () => 0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the host is read afresh whenever its version changes.
  return useMemo(() => actsOffered && offeredDoor(door) !== undefined, [actsOffered, door, version])
}

export const useCanImportIntoTasks = (): boolean => useCanImport('tasks')
export const useCanImportTranscript = (): boolean => useCanImport('transcript')

/**
 * The door is asked for only while the dialog is open, so a closed dialog neither calls the host
 * nor warns. A change of the host's record while it is open asks again.
 */
function useDoor(door: Door, isOpen: boolean, sentence: string): LoadImportHost | undefined {
  const app = useHostCapability('app')
  // biome-ignore lint/correctness/useExhaustiveDependencies: the door is a member of the host's record.
  const offered = useMemo(() => (isOpen ? offeredDoor(door) : undefined), [door, isOpen, app])
  useEffect(() => {
    if (isOpen && !offered) warnHostMissing(`app.${DOORS[door].member}`, sentence)
  }, [isOpen, offered, door, sentence])
  return offered
}

/** Hands the import to the web host once for each opening, and closes. Answers whether there is one. */
function useWebImport({ isOpen, onClose }: DialogProps, handOver: (webHost: WebHost) => void): boolean {
  const webHost = useIslandWebHost()
  // A ref, since changing it must not draw again. It goes back to false only while the dialog is
  // closed, so the next opening hands over anew.
  const handed = useRef(false)
  // Has no dependency list, so it runs after each draw and sees the newest `handOver` and
  // `onClose`; `handed` alone keeps it to one hand-over. A web host that turns up after the
  // opening is still served.
  useEffect(() => {
    if (!isOpen) handed.current = false
    if (!isOpen || !webHost || handed.current) return
    // Set before the two calls, as either may cause another draw while `isOpen` is still true, and
    // that draw would hand over a second time.
    handed.current = true
    handOver(webHost)
    onClose()
  })
  return webHost !== undefined
}

type WebHost = NonNullable<ReturnType<typeof useIslandWebHost>>

/**
 * Copies the task tree into the web host's shape and looks up the ticks at each depth. With ticks
 * of { a: false }, a task "a" whose own `checked` is true comes out false, because `??` passes
 * over only null and undefined. A task with neither is unchecked.
 */
const itemsOf = (tasks: readonly Task[], ticks: ImportIntoTasksProps['checkboxState']): TaskItem[] =>
  tasks.map(({ id, title, checked, children = [] }) => ({
    id,
    title,
    checked: ticks?.[id] ?? checked ?? false,
    children: itemsOf(children, ticks),
  }))

/**
 * The kind alone can't narrow `data`, because the second form of `ImportSource` allows any string
 * as its kind, 'tasks' included. The array is checked here, its elements are not.
 */
const isTasks = (source: ImportSource): source is ImportSource & { data: readonly Task[] } =>
  source.kind === 'tasks' && Array.isArray(source.data)

const TasksDialog = clientLazy(loadTasksImport)
const TranscriptDialog = clientLazy(loadTranscriptImport)

/**
 * Two ways out, and at most one is taken: with a web host `useDoor` is told that the dialog is
 * closed, so no door is asked for and nothing is drawn. A source that is no task list has nothing
 * to convert, and only opens the tasks page there.
 */
export function ImportIntoTasksDialog(props: ImportIntoTasksProps) {
  const { source, checkboxState } = props
  const isWeb = useWebImport(props, (webHost) => {
    if (isTasks(source)) webHost.makeTasks(source.title, itemsOf(source.data, checkboxState))
    else webHost.openOnWeb('/tasks')
  })
  const door = useDoor('tasks', props.isOpen && !isWeb, 'blocks cannot be imported into tasks')
  const app = useHostCapability('app')
  // No door means closed, handed to the web host, or not offered. This return has to stay below
  // the hooks, which must run in the same order at each draw.
  if (!door) return null
  return (
    <Suspense>
      <TasksDialog
        {...props}
        loadTasksHost={door}
        ProjectPicker={app?.ProjectPicker}
        onTasksImported={app?.onTasksImported}
      />
    </Suspense>
  )
}

/**
 * Works as the tasks dialog does, but the web host is only sent to its transcripts page; the
 * segments go to the dialog alone.
 */
export function ImportTranscriptDialog(props: ImportTranscriptProps) {
  const isWeb = useWebImport(props, (webHost) => webHost.openOnWeb('/transcripts'))
  const door = useDoor('transcript', props.isOpen && !isWeb, 'transcripts cannot be imported')
  const app = useHostCapability('app')
  if (!door) return null
  return (
    <Suspense>
      <TranscriptDialog {...props} loadTranscriptsHost={door} onTranscriptImported={app?.onTranscriptImported} />
    </Suspense>
  )
}
