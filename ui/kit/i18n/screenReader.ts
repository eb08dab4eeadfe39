/** Texts for screen readers. */
export const screenReader = {
  newMessage: 'New Message',
  newMessages: '{count} new messages',
  newNotifications: 'New Notifications',
  pictureSaved: 'Profile Picture Saved',
  withNotifications: '{name}, @:screenReader.newNotifications',
  guest: {
    activate: 'Account Activation',
    confirmDeletion: 'Confirm Account Deletion',
    mustActivate: '@:modules.onboarding.prompts.activationSent',
    oneTimeCode: '@:modules.account.prompts.signIn',
    resendActivation: '@:modules.onboarding.prompts.resendActivation',
    retry: 'Failed to Sign In',
    signIn: '@:modules.account.prompts.signIn',
    signUp: '@:modules.account.prompts.signUp',
  },
}
