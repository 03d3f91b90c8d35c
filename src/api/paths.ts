/** Folders of uploaded pictures, below `api_image`. */
export const UploadPaths = {
  USER_URL: 'upload/user/',
  CATEGORY_URL: 'upload/category/',
  PROVIDER_URL: 'upload/provider/',
  PRODUCT_URL: 'upload/product/',
  COMBO_URL: 'upload/restaurant_combos/',
  COMPANY_URL: 'upload/company_logo/',
  CUSTOMER_URL: 'upload/customer/',
  QR_CODE: 'upload/qr_image/',
  TABLE_URL: 'upload/rest_table_image/',
  DEFAULT_PRODUCT: 'upload/default_image/shopping-bag.jpg',
  DEFAULT_CUSTOMER: 'upload/default_image/customer_gray.jpg',
  DEFAULT_USER: 'upload/default_image/user_gray.jpg',
  DEVICE_REPAIR_URL: 'upload/device_repair/',
  FAILURE: 'upload/darav/failure/',
  KORVESSA_STYLE: 'upload/style/',
  KORVESSA_STRAIGHTENING_PAINTING: 'upload/straightening_painting/',
} as const;
