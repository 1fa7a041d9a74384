import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import type { JobDescription, JobInput } from '../../contract'
import { plainJobError } from '../../jobs/plain-job-error'
import { type AppletFrameContext, useFrame } from '../frame/context'
import { frameKey } from '../frame/keys'
import { describeQuery, errorOfQuery, jobOf, noSuchJob, readRecord } from '../frame/queries'
import { useReadAgain } from '../frame/use-read-again'
import { readStatusOf } from '../rows/read-state'
import { filledValues, type InputValues, initialValuesOf, missingLabels, splitInputs } from './job-inputs'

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

/** The values of a form for these inputs. Another form begins anew: by default, one with other fields. */
export function useInputValues(inputs: readonly JobInput[], key = JSON.stringify(inputs.map(({ name }) => name))) {
  const { fields, unsupported } = useMemo(() => splitInputs(inputs), [inputs])
  const [form, setForm] = useState(() => ({ key, values: initialValuesOf(fields) }))
  const { values } = form.key === key ? form : { values: initialValuesOf(fields) }
  if (form.key !== key) setForm({ key, values })
  return useMemo(
    () => ({
      fields,
      unsupported,
      values,
      setValue: (name: string, value: unknown) =>
        setForm((now) => ({ ...now, values: { ...now.values, [name]: value } })),
      missing: missingLabels(fields, values),
      toSend: (): InputValues => filledValues(values),
      reset: () => setForm((now) => (now.key === key ? { key, values: initialValuesOf(fields) } : now)),
    }),
    [fields, unsupported, values, key],
  )
}

export type InputForm = ReturnType<typeof useInputValues>

export function useJobInputs(alias: string) {
  const described = useJobDescription(alias)
  const form = useInputValues(described.description?.inputs ?? NO_INPUTS)
  return useMemo(() => ({ ...form, ...described }), [form, described])
}

export type JobInputsForm = ReturnType<typeof useJobInputs>
