/** What the program says to the launcher that started it. Started in another way, it has nobody to tell. */
export type LauncherMessage = 'started' | 'restart'

export const hasLauncher = () => Boolean(process.env.MIREVO_HOME && process.connected)

const tell = (message: LauncherMessage) =>
  new Promise<void>(resolve => {
    if (hasLauncher()) process.send!(message, () => resolve())
    else resolve()
  })

/** To be said as soon as the program can be used: a version that never says it is taken for broken. */
export async function reportStart() {
  if (!hasLauncher()) return
  // A program whose launcher was killed ends as if it had been asked to.
  process.once('disconnect', () => process.kill(process.pid, 'SIGTERM'))
  process.channel?.unref()
  await tell('started')
}

/** The newest version starts as soon as this one has ended. */
export const askForRestart = () => tell('restart')
