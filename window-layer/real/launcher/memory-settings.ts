/** The launcher gives them to this process alone. What it starts, such as the person’s browser, would be slowed down. */
const MEMORY_SETTINGS = ['NODE_OPTIONS', 'MALLOC_ARENA_MAX', 'MALLOC_MMAP_THRESHOLD_']

export function dropMemorySettings(env: NodeJS.ProcessEnv): void {
  for (const name of MEMORY_SETTINGS) delete env[name]
}
