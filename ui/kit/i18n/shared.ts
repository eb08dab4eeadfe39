/** Texts of several screens. */
export const common = {
  description: {
    none: 'No description...',
  },
  deleted: {
    heading: '{item} Deleted',
    body: 'This {item} has been deleted.',
  },
  free: 'Free',
  grid: 'Grid',
  list: 'List',
  notAuthenticated: {
    heading: 'Not Signed In',
    body: 'You must be signed in to view this page.',
  },
  notFound: {
    heading: 'Not Found',
    headingWithItem: '{item} Not Found',
    body: 'The requested {item} could not be found.',
    none: 'No {item} were found.',
  },
  prompts: {
    confirmDelete: 'Are you sure you want to delete this {item}?',
  },
  share: {
    description: 'Check out this {item} on Mirevo!',
  },
  unnamed: '(Unnamed)',
}

/** Labels and placeholders of fields. */
export const forms = {
  fields: {
    ageRange: {
      label: 'Minimum Age',
      placeholder: 'What is the minimum age for this experience?',
    },
    color: {
      label: 'Color',
      placeholder: 'Pick a color for this {item}...',
    },
    created: {
      label: 'Created',
    },
    description: {
      label: 'Description',
      placeholder: 'Give this {item} a description...',
    },
    name: {
      label: 'Name',
      placeholder: 'Give this {item} a name...',
    },
    picture: {
      label: 'Picture',
      placeholder: 'Give this {item} a picture...',
    },
    playerCount: {
      label: 'Player Count',
    },
    price: {
      label: 'Price',
      placeholder: 'What is the price of this {item}?',
    },
    state: {
      label: 'State',
    },
    title: {
      label: 'Title',
      placeholder: 'Give this {item} a title...',
    },
    visibility: {
      label: 'Visibility',
      private: 'Private',
      privateSubtitle: 'Will not appear in searches',
      public: 'Public',
      publicSubtitle: 'Can appear in searches',
    },
  },
  optional: '(Optional) {text}',
  select: 'Select a {item}...',
}

/** Texts of confirmations, choices and missing permissions. */
export const prompts = {
  permissions: {
    canNotCreate: {
      body: 'You do not have permission to create {item}.',
      heading: '@:prompts.phrases.unauthorized',
    },
  },
  specific: {
    noWorkspace: {
      body: 'You need a workspace to edit this, and you do not have one at this time.\nWould you like to create one?',
      heading: 'No Workspace',
    },
    removeAssetFromGallery: 'Are you sure you want to remove this asset from the gallery?',
    selectAssetOrUpload: 'Would you like to use an existing asset or upload a new one?',
    selectExistingAsset: 'Select Existing Asset',
    unsavedChanges: {
      body: "You have unsaved changes.  Are you sure you'd like to change your version?  Any unsaved changes will be lost.",
      cta: 'Change Version',
      heading: 'Unsaved Changes',
    },
    uploadNewAsset: 'Upload New Asset',
    uploading: 'Uploading...',
  },
  phrases: {
    unauthorized: 'Permission Needed',
  },
}

export const search = {
  errors: {
    heading: 'Search Error',
  },
  prompts: {
    search: {
      item: 'Search for {item}...',
      simple: 'Search...',
    },
    noResultsHeading: 'No Results',
    noResultsBody: 'No results were found.',
    noResultsBodyWithQuery: 'No results were found for "{query}".',
  },
}

/** Relative times. */
export const time = {
  ago: {
    asAgo: '{ timeString} ago',
    seconds: '< 1 minute',
    minutes: '{time} minute | {time} minutes',
    hours: '{time} hour | {time} hours',
    days: '{time} day | {time} days',
    months: '{time} month | {time} months',
    years: '{time} year | {time} years',
  },
}
