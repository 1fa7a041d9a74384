export { registerDeadClickReporter } from './register'
export { DEAD_CLICK_WINDOW_MS } from './watch'
