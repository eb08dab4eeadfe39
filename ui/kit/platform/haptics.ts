interface HapticsManager {
  doLightImpact(): Promise<void>
  doMediumImpact(): Promise<void>
}

/** Only a phone fills this. */
const holder: { manager: HapticsManager | null } = { manager: null }
export const getHapticsManager = () => holder.manager
export const hapticsNoop = () => {}
