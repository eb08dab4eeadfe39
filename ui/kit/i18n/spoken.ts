/** Texts for screen readers. */
export const spoken = {
  newMessage: 'New Message',
  newMessages: '{count} new messages',
  news: 'New Notifications',
  pictureSaved: 'Profile Picture Saved',
  withNews: '{name}, @:spoken.news',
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
