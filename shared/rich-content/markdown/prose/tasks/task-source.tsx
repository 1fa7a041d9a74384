import { loadChunk } from '@quendal/kit/chunk-loading'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useLayoutEffect, useState } from 'react'
import type { TaskTarget } from '../../tasks/toggle-task'

/** A text whose tasks can be ticked. */
interface TaskSource {
  /** The whole markdown text that is drawn. */
  readonly source: string
  /** It rejects when the text could not be saved. */
  save(next: string): Promise<unknown>
}

/**
 * Writes ticks into one text, one after the other. Each starts from the text as the one before has left it, which the
 * page may not have drawn yet.
 */
export class TaskWriter {
  #latest: string
  #drawn: string
  /** What was saved here and hasn't come back as the drawn text, oldest first. */
  #onTheWay: string[] = []
  #saving = 0
  #last: Promise<unknown> = Promise.resolve()
  #save: TaskSource['save']

  constructor({ source, save }: TaskSource) {
    this.#latest = source
    this.#drawn = source
    this.#save = save
  }

  /** Takes over what the page draws now: one of the texts saved here, or a change by somebody else. */
  follow({ source, save }: TaskSource): void {
    this.#save = save
    if (source === this.#drawn) return
    this.#drawn = source
    const place = this.#onTheWay.indexOf(source)
    if (place === -1) this.#latest = source
    // A text that the page has skipped won't come any more: later it would be somebody else's.
    const isSettled = place === -1 || (source === this.#latest && this.#saving === 0)
    this.#onTheWay = isSettled ? [] : this.#onTheWay.slice(place + 1)
  }

  /** Answers whether the task was found. */
  toggle(target: TaskTarget): Promise<boolean> {
    const toggled = this.#last.then(() => this.#toggleNow(target))
    this.#last = toggled.catch(() => {})
    return toggled
  }

  async #toggleNow(target: TaskTarget): Promise<boolean> {
    const { toggleTaskInSource } = await loadChunk(() => import('../../tasks/toggle-task'))
    const next = toggleTaskInSource(this.#latest, target)
    if (next === null) return false
    if (next === this.#latest) return true
    const before = this.#latest
    this.#latest = next
    this.#onTheWay.push(next)
    this.#saving++
    try {
      await this.#save(next)
    } catch (error) {
      this.#onTheWay = this.#onTheWay.filter((text) => text !== next)
      if (this.#latest === next) this.#latest = before
      throw error
    } finally {
      this.#saving--
      if (this.#saving === 0 && this.#drawn === this.#latest) this.#onTheWay = []
    }
    return true
  }
}

const TaskWriterContext = sharedContext<TaskWriter | null>('@quendal/rich-content/task-writer', null)

/** Nothing where the text can't be saved. */
export const useTaskWriter = (): TaskWriter | null => use(TaskWriterContext)

interface TaskSourceProviderProps {
  source: TaskSource['source']
  /** Left out while the text can't be saved, as before it has arrived. */
  save?: TaskSource['save']
  children?: ReactNode
}

const saveNothing = async () => {}

/** Lets the tasks of the text inside be ticked. Give it a `key` by the text: ticks that wait would go into another one. */
export function TaskSourceProvider({ source, save, children }: TaskSourceProviderProps) {
  const [writer] = useState(() => new TaskWriter({ source, save: saveNothing }))
  useLayoutEffect(() => writer.follow({ source, save: save ?? saveNothing }), [writer, source, save])
  return <TaskWriterContext value={save ? writer : null}>{children}</TaskWriterContext>
}
