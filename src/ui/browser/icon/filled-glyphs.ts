/** Glyph names that only the filled icon font has. All others are drawn from the outlined one. */
export const FILLED_GLYPHS = new Set(
    (
        'add_call assignment_add assistant_navigation barcode_reader block_flipped cloudy_snowing conveyor_belt dew_point ' +
        'drive_file_move_outline edit_document edit_square file_upload_off filter_list_alt fire_hydrant foggy forklift ' +
        'format_list_bulleted_add front_loader goat home_filled info_outline keyboard_command keyboard_option ' +
        'label_important_outline label_outline lightbulb_outline location_pin lock_outline movie_edit no_meals_ouline ' +
        'outgoing_mail pallet pie_chart_outlined rebase_edit shelves snowing sunny sunny_snowing trolley volume_down_alt ' +
        'wb_twighlight workspaces_filled workspaces_outline'
    ).split(' ')
);
