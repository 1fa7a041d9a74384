import { useEffect } from 'react'

const SECRETS = 'input:is([type=password], [autocomplete=one-time-code])'

function refuseHistory(event: InputEvent): void {
  const isSecret = event.target instanceof Element && event.target.matches(SECRETS)
  if (isSecret && event.inputType.startsWith('history')) event.preventDefault()
}

/**
 * Undo and Redo would bring back a password or code that the forms have forgotten, or that the person has deleted themselves
 * before they left.
 */
export function useSecretsWithoutUndo(): void {
  useEffect(() => {
    document.addEventListener('beforeinput', refuseHistory)
    return () => document.removeEventListener('beforeinput', refuseHistory)
  }, [])
}
