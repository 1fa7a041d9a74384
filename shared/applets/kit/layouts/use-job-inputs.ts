import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import type { JobDescription, JobInput } from '../../contract'
import { plainJobError } from '../../jobs/plain-job-error'
import { type AppletFrameContext, useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'
import { describeQuery, errorOfQuery, jobOf, noSuchJob, readRecord } from '../frame/queries'
import { useReadAgain } from '../frame/use-read-again'
import { readStatusOf } from '../rows/read-state'
import { filledValues, type InputValues, initialValuesOf, inputFaceOf, missingLabels, splitInputs } from './job-inputs'

const FRESH_MS = 60_000

interface Described {
  readonly description: JobDescription | null
  /** What was thrown instead. */
  readonly thrown?: unknown
}

async function describe(frame: AppletFrameContext, alias: string): Promise<Described> {
  const { channel, queryClient } = frame
  try {
    const job = jobOf((await readRecord(frame)).mandates, alias)
    if (!job) throw noSuchJob(alias).error
    return { description: await queryClient.fetchQuery(describeQuery(channel, job.key)) }
  } catch (thrown) {
    return { description: null, thrown }
  }
}

/** What one of the applet's jobs does and asks for, by its alias. */
export function useJobDescription(alias: string) {
  const frame = useFrame()
  const { channel, queryClient } = frame
  const queryKey = [...frameKey(channel), 'describe-alias', alias]
  const { data, isPending, refetch } = useQuery(
    {
      queryKey,
      // A failure is an answer too. As an error of the query it would be forgotten as soon as that is asked again, and its
      // words would give way to a skeleton each time.
      queryFn: () => describe(frame, alias),
      staleTime: ({ state }) => (state.data?.thrown ? 0 : FRESH_MS),
      structuralSharing: false,
    },
    queryClient,
  )
  const { description = null, thrown } = data ?? {}
  useReadAgain(thrown, refetch)
  const error = thrown ? plainJobError(errorOfQuery(thrown)) : null
  return {
    description,
    status: readStatusOf({ error, loading: isPending }),
    error,
    /** Whoever asks for it sees that it is being read. */
    refetch: () => queryClient.resetQueries({ queryKey }),
  }
}

const NO_INPUTS: readonly JobInput[] = []

/** What a person has given to a field, or an applet's own form under a name of its own. */
interface Given {
  /** As what it was shown. A field of another kind can't show it, and none would send it unseen. */
  readonly face: string | undefined
  readonly value: unknown
}

const NONE: ReadonlyMap<string, Given> = new Map()

/**
 * The values of a form for these inputs. Another question, or job, begins anew. Else each field keeps what it was given, also while the
 * inputs can't be read, and when their author adds others.
 */
export function useInputValues(inputs: readonly JobInput[], question: string) {
  const { fields, unsupported } = useMemo(() => splitInputs(inputs), [inputs])
  const [form, setForm] = useState({ question, given: NONE })
  return useMemo(() => {
    const faces = new Map<string, string>(fields.map((input) => [input.name, inputFaceOf(input)]))
    const givenIn = (now: typeof form) => (now.question === question ? now.given : NONE)
    const shown = [...givenIn(form)].filter(([name, { face }]) => face === faces.get(name))
    const values: InputValues = {
      ...initialValuesOf(fields),
      ...Object.fromEntries(shown.map(([name, { value }]) => [name, value])),
    }
    return {
      fields,
      unsupported,
      values,
      setValue: (name: string, value: unknown) =>
        setForm((now) => ({ question, given: new Map(givenIn(now)).set(name, { face: faces.get(name), value }) })),
      missing: missingLabels(fields, values),
      toSend: (): InputValues => filledValues(values),
      reset: () => setForm((now) => (now.question === question ? { question, given: NONE } : now)),
    }
  }, [fields, unsupported, form, question])
}

export type InputForm = ReturnType<typeof useInputValues>

export function useJobInputs(alias: string) {
  const described = useJobDescription(alias)
  const form = useInputValues(described.description?.inputs ?? NO_INPUTS, alias)
  return useMemo(() => ({ ...form, ...described }), [form, described])
}

export type JobInputsForm = ReturnType<typeof useJobInputs>
