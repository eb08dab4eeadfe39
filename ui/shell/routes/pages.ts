/** Every page that a route can show. Each is fetched when it is first opened. */
export const pages = {
  // Guests
  AuthenticationWrapper: () => import('../guest/AuthenticationWrapper.vue'),
  SignInForm: () => import('#ui/screens/account/onboarding/SignInForm.vue'),
  SignUpForm: () => import('#ui/screens/account/onboarding/SignUpForm.vue'),
  Activate: () => import('#ui/screens/account/onboarding/Activate.vue'),
  ConfirmAccountDeletionView: () => import('#ui/screens/account/me/ConfirmAccountDeletionView.vue'),
  MustActivate: () => import('#ui/screens/account/onboarding/MustActivate.vue'),
  GuestOneTimeCode: () => import('#ui/screens/account/onboarding/GuestOneTimeCode.vue'),
  ResendActivation: () => import('#ui/screens/account/onboarding/ResendActivation.vue'),
  GuestRetry: () => import('#ui/screens/account/onboarding/GuestRetry.vue'),

  // Groups
  GroupChatView: () => import('#ui/chat/frame/GroupChatView.vue'),
  GroupsView: () => import('#ui/screens/social/groups/GroupsView.vue'),
  GroupMembersWrapperView: () => import('#ui/screens/social/members/GroupMembersWrapperView.vue'),
  GroupCreateInviteView: () => import('#ui/screens/social/group/GroupCreateInviteView.vue'),
  GroupCreateRoleView: () => import('#ui/screens/social/roles/GroupCreateRoleView.vue'),
  GroupMembersView: () => import('#ui/screens/social/members/GroupMembersView.vue'),
  GroupRoleView: () => import('#ui/screens/social/roles/GroupRoleView.vue'),
  GroupRolesView: () => import('#ui/screens/social/roles/GroupRolesView.vue'),
  GroupSearchView: () => import('#ui/screens/social/group/GroupSearchView.vue'),
  GroupNotificationPreferencesView: () =>
    import('#ui/screens/account/notifications/GroupNotificationPreferencesView.vue'),

  // Profile
  FindView: () => import('#ui/screens/social/find/FindView.vue'),
  FriendWrapperView: () => import('#ui/screens/social/friends/FriendWrapperView.vue'),
  CreateFriendRequestView: () => import('#ui/screens/social/friends/CreateFriendRequestView.vue'),
  FriendsView: () => import('#ui/screens/social/friends/FriendsView.vue'),
  InboundFriendRequestsView: () => import('#ui/screens/social/friends/InboundFriendRequestsView.vue'),
  OutboundFriendRequestsView: () => import('#ui/screens/social/friends/OutboundFriendRequestsView.vue'),
  EventView: () => import('#ui/screens/account/events/EventView.vue'),
  SettingsWrapperView: () => import('#ui/screens/account/settings/SettingsWrapperView.vue'),
  SettingsView: () => import('#ui/screens/account/settings/SettingsView.vue'),
  DevicesView: () => import('#ui/screens/account/settings/DevicesView.vue'),
  AccountSettingsView: () => import('#ui/screens/account/me/AccountSettingsView.vue'),
  AccountNotificationPreferencesView: () =>
    import('#ui/screens/account/notifications/AccountNotificationPreferencesView.vue'),

  // Both
  DriveView: () => import('#ui/screens/account/DriveView.vue'),
  LibrariesWrapperView: () => import('#ui/screens/account/library/LibrariesWrapperView.vue'),
  LibraryView: () => import('#ui/screens/account/library/LibraryView.vue'),
  MarketplaceWrapperView: () => import('#ui/screens/account/marketplace/MarketplaceWrapperView.vue'),
  MarketplaceExperiencesView: () => import('#ui/screens/account/marketplace/MarketplaceExperiencesView.vue'),
  NotificationsWrapperView: () => import('#ui/screens/account/notifications/NotificationsWrapperView.vue'),
  NotificationsView: () => import('#ui/screens/account/notifications/NotificationsView.vue'),

  // Others
  ChangelogView: () => import('../pages/ChangelogView.vue'),
  ServerErrorView: () => import('../pages/ServerErrorView.vue'),
  ScratchView: () => import('#ui/look/ScratchView.vue'),
}
