import { RouterView } from 'vue-router'

/** Pages that are not built yet show that they will come; frames that are not built yet show their page alone. */
const later = () => import('#ui/kit/prompts/ComingSoon.vue')
const noFrame = RouterView

/** Every page that a route can show. Each is fetched when it is first opened. */
export const pages = {
  // Guests
  AuthenticationWrapper: () => import('../guest/AuthenticationWrapper.vue'),
  SignInForm: () => import('#ui/screens/account/onboarding/SignInForm.vue'),
  SignUpForm: () => import('#ui/screens/account/onboarding/SignUpForm.vue'),
  Activate: later,
  ConfirmAccountDeletionView: later,
  MustActivate: later,
  GuestOneTimeCode: later,
  ResendActivation: later,
  GuestRetry: later,

  // Groups
  GroupChatView: later,
  GroupsView: later,
  GroupMembersWrapperView: noFrame,
  GroupCreateInviteView: later,
  GroupCreateRoleView: later,
  GroupMembersView: later,
  GroupRoleView: later,
  GroupRolesView: later,
  GroupSearchView: () => import('#ui/screens/social/group/GroupSearchView.vue'),
  GroupNotificationPreferencesView: later,

  // Profile
  FindView: later,
  FriendWrapperView: noFrame,
  CreateFriendRequestView: later,
  FriendsView: later,
  InboundFriendRequestsView: later,
  OutboundFriendRequestsView: later,
  EventView: later,
  SettingsWrapperView: noFrame,
  SettingsView: later,
  DevicesView: later,
  AccountSettingsView: later,
  AccountNotificationPreferencesView: later,

  // Both
  DriveView: () => import('#ui/screens/account/DriveView.vue'),
  LibrariesWrapperView: noFrame,
  LibraryView: later,
  MarketplaceWrapperView: noFrame,
  MarketplaceExperiencesView: later,
  NotificationsWrapperView: noFrame,
  NotificationsView: later,

  // Others
  ChangelogView: () => import('../pages/ChangelogView.vue'),
  ServerErrorView: () => import('../pages/ServerErrorView.vue'),
  ScratchView: later,
}
