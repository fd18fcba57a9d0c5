namespace Brelun.UI;

/// <summary>The keys of the virtual keyboard. Their labels and characters are in <see cref="UIKeyboard"/>.</summary>
public enum UI_KEYBOARD_KEY
{
    A = 0, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    A_L = 26, B_L, C_L, D_L, E_L, F_L, G_L, H_L, I_L, J_L, K_L, L_L, M_L, N_L, O_L, P_L, Q_L, R_L, S_L, T_L, U_L, V_L, W_L, X_L, Y_L, Z_L,
    N_0 = 52, N_1, N_2, N_3, N_4, N_5, N_6, N_7, N_8, N_9,
    SPACE = 62,
    BACKSPACE = 63,
    ENTER = 64,
    S_EXC = 65, S_POUND, S_DOLLAR, S_PERC, S_AND, S_APOS, S_MULT, S_PLUS, S_MINUS, S_SLASH, S_EQUAL, S_QUEST, S_XOR, S_UNDERSC,
    S_APOS2, S_BRACK_OP, S_BRACK_CLO, S_OR, S_APROX, S_AT, S_DOT, S_COMMA, S_QUOTE, S_COLON, S_PAR_OP, S_PAR_CLO, S_B_SLASH, S_SEM_COLON,
}
