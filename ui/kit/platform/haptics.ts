interface HapticsManager {
  doLightImpact(): Promise<void>
  doMediumImpact(): Promise<void>
}

/** The manager is null on devices without haptic feedback. */
const holder: { manager: HapticsManager | null } = { manager: null }
export const getHapticsManager = () => holder.manager
export const hapticsNoop = () => {}
