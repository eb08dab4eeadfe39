const named = (name: string, description: string) => ({ name, description })
const empty = (heading: string, body: string) => ({ heading, body })
const field = (label: string, placeholder: string) => ({ label, placeholder })
const integer = (bits: number, signed: boolean) =>
  named(
    `${signed ? 'Integer' : 'Natural Number'} (${bits} Bit)`,
    `A whole number with ${bits} bits${signed ? '' : ' that cannot be negative'}`,
  )
const short = (text: string) => ({ short: text })

/** Texts by area of the product. */
export const modules = {
  account: {
    prompts: {
      changePassword: 'Change your password',
      forgotPassword: 'Forget your password?',
      resetPassword: "Enter your email and we'll send your an email with instructions for resetting your password.",
      resetPasswordSent: 'Please check your email for the next steps in resetting your password.',
      sendEmail: 'Send Email',
      signIn: 'Sign In',
      signOut: 'Sign Out',
      signUp: 'Sign Up',
    },
  },
  asset: {
    errors: {
      invalidDimensions: 'File must be between {min}x{min} and {max}x{max}',
      tooLarge: 'File must not exceed {size} MB',
    },
  },
  chat: {
    prompts: {
      multiLine: 'Enable longform for all messages',
      singleLine: 'Disable longform for all messages',
      messageField: 'Say something...',
      tempDisableEnterToSend: 'Enable longform for this message',
      turnOffEnterToSend: 'Disable "Enter to Send" for all messages',
      turnOnEnterToSend: 'Enable "Enter to Send" for all messages',
    },
    terms: { longform: 'Longform' },
  },
  chats: {
    prompts: { cannotSendMessages: 'You do not have permission to send messages here.' },
    scrollTo: { bottom: 'Scroll to End', top: 'Scroll to Beginning' },
  },
  commerce: {
    prompts: {
      getCoins: 'Get Coins',
      noCatalogsHeading: 'No Catalogs',
      noCatalogsBody: 'There are no catalogs here yet.',
    },
    releaseStatus: {
      alpha: 'Alpha',
      beta: 'Beta',
      development: 'Coming Soon',
      discontinued: 'Discontinued',
      label: 'Release Status',
      released: 'Released',
    },
    terms: { owned: 'Owned' },
  },
  creatables: {
    prompts: {
      accountNone: "You don't have any {item} yet.",
      groupNone: "This group doesn't have any {item} yet.",
      none: empty('No {item}', 'There are no {item} here yet.'),
      unauthorizedView: empty('Not Allowed', 'You do not have permission to view these {item}'),
    },
    descriptions: {
      catalog: short('A shelf for the products you offer.'),
      creation: short('A game or app that others can play.'),
      document: short('A place to write things down together.'),
      gallery: short('A collection of pictures and other assets.'),
      group: short('A space for you and others to connect, chat, and create.'),
      groupList: short('Organize your groups how you want them.'),
      kit: short('Building blocks to use in your experiences.'),
      library: short('Where the things you own are kept.'),
      notebook: short('A collection of notes.'),
      post: short('Something to share with everyone.'),
      product: short('Something others can get from the market.'),
      reactables: short('Emojis to use in messages and reactions.'),
      role: short('How you determine who can do what within this group.'),
      tag: short('A label that helps you find things again.'),
      tagList: short('A collection of tags.'),
      task: short('Something that needs to be done.'),
      taskList: short('Keep track of what needs to be done.'),
      wallet: short('Where your coins are kept.'),
    },
  },
  creations: {
    prompts: { noCreations: empty('No Experiences', 'There are no experiences here yet.') },
  },
  creator: {
    other: {
      fielded: named(
        'Fielded',
        "Has fields, of which @:{'modules.creator.schemaTypes.struct.name'}, @:{'modules.creator.schemaTypes.enum.name'}, or @:{'modules.creator.schemaTypes.tuple.name'} can be set",
      ),
    },
    basics: {
      binary: { name: 'Binary' },
      bool: named('Yes or No', 'Either true or false'),
      char: { name: 'Character' },
      empty: named('Empty', 'Holds nothing'),
      float32: { name: '' },
      id: { name: 'Id' },
      ids: { name: 'Ids' },
      int8: integer(8, true),
      int16: integer(16, true),
      int32: integer(32, true),
      int64: integer(64, true),
      string: named('Text', 'Letters, words, or sentences'),
      uint8: integer(8, false),
      uint16: integer(16, false),
      uint32: integer(32, false),
      uint64: integer(64, false),
      uint128: integer(128, false),
    },
    prompts: {
      imports: {
        noAvailableKits: empty('No Available Kits', 'There are no kits to import.'),
        noInUseKits: empty('No Kits in Use', 'No kits have been imported yet.'),
      },
      structure: {
        newField: 'New Field',
        newShape: 'New Shape',
        newType: 'New Type',
        newTypeReference: 'New Type Reference',
      },
    },
    rules: {
      steps: {
        parameters: {
          event: named('Event', 'What caused this rule to run'),
          none: named('None', 'Nothing is passed on'),
          parentParameter: named('Parent Parameter', 'What the surrounding step was given'),
          parentStepReturn: named('Parent Result', 'What the surrounding step returned'),
          step: named('Step', 'What an earlier step returned'),
          user: named('User', 'The person for whom this rule runs'),
          value: named('Value', "A fixed piece of @.lower:{'terms.data.single'}."),
        },
      },
    },
    schemaTypes: {
      alias: named('Alias', 'Another name for an existing type'),
      array: named('List', 'Any number of values, in order'),
      basic: named('Basic', 'A single value, such as a number or a text'),
      call: { name: 'Call' },
      empty: named('Empty', 'Holds nothing'),
      enum: named('One', 'Exactly one of its fields is set'),
      map: named('Map', 'Values that are looked up by a key'),
      set: named('Set', 'Any number of values without duplicates'),
      struct: named('Some', 'Any of its fields can be set'),
      tuple: named('All', 'All of its fields are set'),
    },
    structure: {
      nameValidation: {
        errors: {
          alreadyExists: 'There\'s already a {term} named "{name}".',
          empty: 'A name is required.',
          invalidIdentity: 'A name must only contains letters.',
          tooShort: 'A name must be at least {minimumLength} characters long.',
        },
      },
    },
    versioning: {
      allVersions: 'All Versions',
      featuredVersions: 'Featured Versions',
      latestVersion: 'Latest Version',
      liveVersion: 'Live Version',
      publishNewVersion: 'Publish New Version',
      commitMessage: {
        label: 'Message',
        hint: 'Help others understand this version.',
        placeholder: 'What has changed in this version?',
      },
    },
  },
  documents: {
    prompts: {
      noDocuments: {
        ...empty('No Documents', 'There are no documents here yet.'),
        bodyWithPermission: 'There are no documents here yet.\nWould you like to create one?',
      },
    },
  },
  features: {
    kind: { active: 'Active', beta: 'Engineering Only', inactive: 'Inactive', nonFunctional: 'Non-Functional' },
  },
  friends: {
    labels: { friends: 'Friends', invites: 'Invites', requests: 'Requests' },
    prompts: {
      acceptFriendRequest: 'Accept Friend Request',
      cancelFriendRequest: 'Cancel Friend Request',
      noFriends: 'No Friends',
      noFriendsListHeading: 'No Friends Yet',
      noFriendsListBody:
        "You haven't added any friends yet.\nYou can add a friend from their profile.\nYou can also invite someone to join Mirevo.",
      noFriendRequestsHeading: 'No Friend Requests',
      noFriendRequestsBody: 'You have no friend requests at this time.',
      noOutgoingProfileInvites: "You haven't sent any friend requests.",
      noOutgoingEmailInvites: "You haven't invited anyone by email.",
      rejectFriendRequest: 'Reject Friend Request',
      requestFriendship: 'Send Friend Request',
      unfriend: 'Unfriend',
    },
  },
  groups: {
    error: {
      permission: {
        accentColor: "You do not have permission to change this group's accent color.",
        name: "You do not have permission to change this group's name.",
        statusMessage: "You do not have permission to change this group's status message.",
      },
    },
    prompts: {
      addToFavorites: 'Add to Favorites',
      createInList: 'You can optionally add this new group to one of your group lists.',
      favoriteGroups: 'Favorite Groups',
      removeFromFavorites: 'Remove from Favorites',
      selectList: 'Select a group list...',
      invitations: {
        create: { description: 'Send someone an invitation to join this group.', title: 'Invitation' },
        none: empty('No Invitations', 'You have no invitations at this time.'),
      },
      permissions: {
        audit: "Can audit changes made to this group's {item}.",
        create: 'Can create {item} within this group.',
        edit: "Can modify this group's {item}.",
        transfer: "Can transfer this group's {item} to a new creator.",
        view: "Can view this group's {item}.",
      },
      noGroups: empty('No Groups', "You haven't joined any groups yet."),
      unauthorizedView: empty('Not Allowed', 'You do not have permission to view this group.'),
    },
    terms: { unfavoritedGroups: 'Unfavorited Group | Unfavorited Groups' },
  },
  library: {
    prompts: { empty: empty('Empty Library', 'There is nothing in this library yet.') },
  },
  links: {
    prompts: { noLinks: 'There are no social media links set.' },
    social: {
      discord: field('Discord', 'What is your Discord username? (ex. user#1234)'),
      email: field('Email', 'Do you have a public facing email address?'),
      facebook: field('Facebook', 'What is your Facebook username?'),
      instagram: field('Instagram', 'What is your Instagram username?'),
      linkedin: field('LinkedIn', 'What is your LinkedIn username?'),
      tiktok: field('TikTok', 'What is your TikTok username?'),
      twitch: field('Twitch', 'What is your Twitch username?'),
      twitter: field('X', 'What is your X username?'),
      website: field('Website', "Do you have your own website you'd like to link to?"),
      youtube: field('YouTube', 'What is your YouTube username?'),
    },
  },
  notifications: {
    prompts: {
      caughtUp: 'All Caught Up',
      showAll: 'View All Notifications',
      showUnread: 'View Unread Notifications',
    },
  },
  notificationPreferences: {
    explanations: {
      app: {
        title: 'In App',
        description:
          'When another user makes a change of the given type, you will receive a sound along with a badge in your dock.',
      },
      device: {
        title: 'Device',
        description:
          "When another user makes a change of the given type, you will receive a notification in Mirevo if you're online or on your computer or mobile device if you're offline.",
      },
      none: {
        title: 'None',
        description:
          'When another user makes a change of the given type, you will not receive any notification about it.',
      },
    },
    prompts: {
      added: { label: '{item} Added' },
      removed: { label: '{item} Removed' },
      useDefaults: 'Use Default Preferences',
    },
  },
  onboarding: {
    errors: {
      passwordComplexity: {
        empty: 'The password field is required.',
        length: 'Your password must be at least {minimumLength} characters long.',
        numerical: 'Your password must include a number.',
        specialCharacter: 'Your password must include a special character.',
      },
    },
    fields: {
      email: field('Email Address', 'Please enter your email address.'),
      name: field('Name', 'Please enter a name for your profile.'),
      newPassword: field('New Password', 'Please enter a new password...'),
      password: {
        ...field('Password', 'Please enter your password.'),
        signUpPlaceholder: 'Pick a strong, unique password for your profile.',
      },
    },
    prompts: {
      accountActivated: 'Your account has been activated!',
      activateAccount:
        'An activation email has been sent to {email}. \nPlease follow the instructions given to activate your profile.',
      activatingAccount: "Hold on, we're activating your account...",
      activationError: 'An error was encountered while trying to activate your account:',
      activationSent: 'Activation Email Sent',
      allDone: 'All done!',
      changePassword: 'Change Password',
      pending: 'Just a moment...',
      passwordRequirements:
        'Your password must include a number, a special character, and be at least {minimumLength} characters long.',
      resend: 'Resend',
      resendActivation: 'Resend Activation Email',
      resendActivationSent: 'If we have an activation waiting for {email}, you should see another email in your inbox.',
      resendActivationText: "Miss your activation email?  Let's resend it.",
      signUpCTA: "Don't have any account yet? Sign up!",
      signInCTA: 'Already have an account? Sign in!',
      sorry: 'Sorry!',
    },
  },
  platform: {
    prompts: {
      attemptingReconnect: 'Just like you, sometimes we need a break.',
      connectingHeading: 'reconnecting',
      couldNotReconnect:
        "We attempted to automatically reconnect you to our servers, but it wasn't successful.\nYou can use the button below to attempt to reconnect again.",
      disconnected: 'Disconnected',
      disconnectedHeading: 'Disconnected',
      reconnect: 'Reconnect',
    },
  },
  plays: {
    errors: {
      duplicatePlayers: 'The same player cannot be added twice.',
      emptyPlayerSlots: 'Every player slot must be filled.',
      needsMorePlayers: 'This play needs more players.',
      noHumans: 'At least one player must be a person.',
      notInPlay: 'You are not taking part in this play.',
      noVariant: 'Please select a variant.',
      textPlayAllBots: 'A text play needs at least one person.',
      unexpectedCreatePlayError: 'An unexpected error occurred while creating this play.',
    },
    outcomes: { finished: 'Finished', loss1: 'Better luck next time!', loss2: 'So close!', win: 'You won!' },
    prompts: {
      abandonPlay: 'Are you sure you want to abandon this play?',
      awaitingYourResponse: 'Awaiting Your Response',
      gatheringResponses: 'Gathering Responses',
      noPlaysHeading: 'No Plays',
      noPlaysBody: 'There are no plays here yet.',
      otherPersonTurn: "It's {player}'s turn.",
      playAbandoned: 'This play has been abandoned.',
      playAgain: 'Play Again',
      playDeclined: 'This play has been declined.',
      playNotFoundHeading: 'Play Not Found',
      playNotFoundBody: 'The requested play could not be found.',
      visibility: 'Who can watch this play of {creation}?',
      waitingOnOthers: 'Waiting on Others',
      waitingOnYou: 'Waiting on You',
      yourTurn: "It's your turn!",
    },
    terms: {
      playerState: { abandoned: 'Abandoned', accepted: 'Accepted', declined: 'Declined', requested: 'Requested' },
    },
  },
  profile: {
    prompts: {
      blockGroup: 'Are you sure you wish to block {group}?',
      blockUser: 'Are you sure you wish to block {user}?',
      lastOnline: 'Last Online',
      noProfileHeading: 'Profile Not Found',
      noProfileBody: 'The profile you requested could not be found.',
      onlineNow: 'Now',
      userIsBlocked: 'This user is blocked.  You can unblock user in your settings.',
    },
    status: { busy: 'Busy', offline: 'Offline', online: 'Online' },
    terms: { blocked: 'Blocked' },
  },
  reactables: {
    prompts: {
      blank: empty('No Reactables', 'There are no reactables here yet.'),
      noEmojis: {
        ...empty('No Emojis', 'There are no emojis here yet.'),
        bodyWithPermission: 'There are no emojis here yet.\nWould you like to add one?',
      },
    },
  },
  reporting: {
    label: 'Report',
    details: {
      heading: 'Would you like to provide any additional details?',
      placeholder: 'Provide details here...',
    },
    reason: {
      heading: "What's the reason for this report?",
      types: {
        discrimination: 'Discrimination',
        harassment: 'Harassment',
        impersonation: 'Impersonation',
        misinformation: 'Misinformation',
        other: 'Other',
        selfHarm: 'Self Harm',
        sensitiveOrDisturbingContent: 'Sensitive or Disturbing Content',
        spam: 'Spam',
        unauthorizedSales: 'Unauthorized Sales',
      },
      explanations: {
        discrimination:
          'Makes use of slurs, stereotypes, or other hateful messaging that are being used to target others based on their identity.',
        harassment: 'Includes content that threatens individuals or targets them with prolonged or malicious insults.',
        impersonation: 'Attempts to pass something off as something it is not.',
        misinformation: 'Includes information that is both false and and posses the risk of causing harm.',
        other: 'Some other reason (provide details on the next page).',
        selfHarm: "I am concerned about someone's well being or the glorification of self-harm and/or suicide.",
        sensitiveOrDisturbingContent:
          'Includes inappropriate content, such as graphic violence, sexual activity, or nudity.',
        spam: 'Includes content that has been repeated an excessive number of times.',
        unauthorizedSales:
          'Offers tips or currency, or encourages sending them, in a way that’s deceptive or promotes or causes harm',
      },
    },
    submission: {
      failed: { heading: 'Submission Failed', paragraph: '' },
      pending: { heading: 'Submitting Report...' },
      succeeded: {
        heading: 'Report Submitted',
        paragraph:
          'Thank you.  This report has been filed and will be reviewed by our team. \nNo further action is needed on your part. \nYou will not necessarily be contacted should we decide to take action.',
      },
    },
  },
  settings: {
    appearance: {
      label: 'Appearance',
      colorScheme: {
        darkMode: 'Dark Mode',
        label: 'Color Scheme',
        lightMode: 'Light Mode',
        useDevice: 'Use Device Theme',
      },
    },
    appInformation: { label: 'App Information', build: 'Build', buildDate: 'Build Date', version: 'Version' },
    blocked: { accounts: { label: 'Blocked Accounts' } },
    deactivation: {
      label: 'Danger',
      prompts: {
        confirmDeactivation: "To confirm, please type 'DEACTIVATE' into the field below.",
        deactivateProfile: 'Deactivate Profile',
        reactivateProfile: 'Reactivate Profile',
      },
    },
    features: { label: 'Features' },
    profiles: {
      label: 'Profile Settings',
      showDeactivatedProfiles: {
        label: 'View Deactivated Profiles',
        explanation: 'Include any deactivated profiles you have in the profile selection menu.',
      },
      visibility: { label: 'Profile Visibility' },
    },
  },
  taskLists: {
    assignedTo: { label: 'Assigned To' },
    taskColumn: field('Column', 'Select a column...'),
    prompts: {
      noTaskLists: {
        ...empty('No Task Lists', 'There are no task lists here yet.'),
        bodyWithPermission: 'There are no task lists here yet.\nWould you like to create one?',
      },
    },
  },
  textEditor: {
    block: {
      bulletedList: named('Bulleted List', 'An unordered list'),
      codeBlock: named('Code Block', 'A block of code, using a monospace font'),
      details: named('Toggle List', 'Can show or hide content inside of it'),
      gif: named('Gif', 'Search Giphy for gifs'),
      headingOne: named('Heading One', 'A large heading'),
      headingTwo: named('Heading Two', 'A medium heading'),
      headingThree: named('Heading Three', 'A small heading'),
      image: named('Image', 'Place an image'),
      link: named('Link', 'Add a link to another site'),
      numberedList: named('Numbered List', 'An ordered list'),
      quote: named('Quote', 'Quote someone'),
      table: named('Table', 'Display tabular data'),
      text: named('Text', 'Simple text'),
    },
    inline: {
      backgroundColor: { name: 'Background Color' },
      blockquote: named('Blockquote', 'Quote someone'),
      bold: { name: 'Bold' },
      emoji: named('Emoji', 'Browse emojis to add to your text'),
      fontColor: { name: 'Font Color' },
      fontSize: { name: 'Font Size' },
      inlineCode: { name: 'Code' },
      italic: { name: 'Italic' },
      link: { name: 'Link' },
      spoiler: named('Spoiler', 'Hide content from viewers'),
      strikethrough: { name: 'Strikethrough' },
      subscript: { name: 'Subscript' },
      superscript: { name: 'Superscript' },
      underline: { name: 'Underline' },
    },
  },
}
